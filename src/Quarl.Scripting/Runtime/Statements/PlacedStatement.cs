namespace Quarl.Scripting;

/// <summary>A statement with its place in the script, for whoever has to find out why it failed.</summary>
internal sealed class PlacedStatement(IExecutable statement, TextPosition place) : Statement
{
    public override Step BindStep()
    {
        var step = statement.GetStep();
        return context =>
        {
            try
            {
                return step(context);
            }
            catch (Exception failure) when (failure.NotePlace(place))
            {
                throw;
            }
        };
    }
}
