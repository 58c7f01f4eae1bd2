namespace Brisel.Tasks.Paper;

public sealed partial class TrailMakingTaskEngine
{
}
