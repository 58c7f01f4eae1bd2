namespace Quarl.Host;

/// <summary>The running components that want one of the repeated hooks, in the order in which they began to run.</summary>
internal sealed class ComponentList(RepeatedHooks hook)
{
    private readonly List<Component> components = [];

    public void Add(Component component)
    {
        // A component that was switched off and on again may still stand here.
        if ((component.Wanted & hook) == 0 || (component.Listed & hook) != 0) return;
        component.Listed |= hook;
        components.Add(component);
    }

    public void Call(Hook call)
    {
        var stopped = false;
        var count = components.Count;
        for (var i = 0; i < count; i++)
        {
            if (components[i] is { Running: true } component)
            {
                if (component.Started) component.Call(call);
            }
            else
            {
                stopped = true;
            }
        }
        if (!stopped) return;
        components.RemoveAll(component =>
        {
            if (component.Running) return false;
            component.Listed &= ~hook;
            return true;
        });
    }
}
