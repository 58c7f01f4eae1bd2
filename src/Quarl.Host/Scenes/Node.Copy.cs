/*
 * Duplicates a tree of nodes in two stages. CopyTree first builds new nodes with shallow clones of
 * their components and enters each original with its copy in one table. Rewire then leads the
 * clones' fields to the copies through that table, which also takes in containers and lambda
 * closures copied on the way. The new tree has no parent until this and OnCopied are done, so the
 * components' first hooks wait until Copy adds it to an active place.
 */
using System.Collections;
using System.Collections.Concurrent;
using System.Reflection;
using System.Runtime.CompilerServices;

namespace Quarl.Host;

public sealed partial class Node
{
    /// <summary>
    /// Copies the node with all below it, as a sibling of the original or under another parent. What the components
    /// refer to within the copied tree becomes their copy: a button's label, a list of rows, the handlers of its events.
    /// Arrays, lists and dictionaries are copied, everything else is shared, unless <see cref="Component.OnCopied"/> says
    /// otherwise.
    /// </summary>
    public Node Copy(Node? parent = null)
    {
        var copy = new TreeCopier().Copy(this);
        if ((parent ?? Parent) is { } place) place.Add(copy);
        return copy;
    }

    private sealed class TreeCopier
    {
        private static readonly ConcurrentDictionary<Type, FieldInfo[]> FieldsOf = new();
        private const BindingFlags Own = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;
        private static readonly MethodInfo Clone = typeof(object).GetMethod("MemberwiseClone", Own)!;
        /// <summary>
        /// Keys are compared by identity, so two objects that call themselves equal still get a
        /// copy each.
        /// </summary>
        private readonly Dictionary<object, object> copies = new(ReferenceEqualityComparer.Instance);

        public Node Copy(Node original)
        {
            var copy = CopyTree(original);
            // All copies stand now, so references can be led to them; handlers last, since they may refer to anything.
            var components = copy.GetAll<Component>(inactive: true).ToArray();
            foreach (var component in components) Rewire(component, handlers: false);
            // FollowTarget looks lists and arrays up but doesn't copy them: a lambda that has
            // caught a component's list gets the copied one only because the pass above has
            // entered it.
            foreach (var component in components) Rewire(component, handlers: true);
            foreach (var component in components) component.OnCopied();
            return copy;
        }

        private Node CopyTree(Node original)
        {
            // Pivot must be set before Position, because its setter moves Position to keep the
            // rectangle still. With Pivot 0, the new node's default size of 100 and pivot of 0.5
            // give a Position of -50, which the next assignment replaces.
            var copy = new Node(original.Name)
            {
                Tag = original.Tag,
                Active = original.Active,
                AnchorMin = original.AnchorMin,
                AnchorMax = original.AnchorMax,
                Pivot = original.Pivot,
                Position = original.Position,
                SizeDelta = original.SizeDelta,
                Scale = original.Scale,
                Rotation = original.Rotation,
                Tilt = original.Tilt,
                Depth = original.Depth,
            };
            copies[original] = copy;
            foreach (var component in original.Components)
            {
                var twin = (Component)Clone.Invoke(component, null)!;
                // The clone has taken over the original's node too, and Add throws for a component
                // that has one, so this comes first.
                twin.BeginAnew();
                copies[component] = twin;
                copy.Add(twin);
            }
            foreach (var child in original.Children) copy.Add(CopyTree(child));
            return copy;
        }

        /// <summary>Leads the references of a component to the copied tree.</summary>
        private void Rewire(Component component, bool handlers)
        {
            foreach (var field in FieldsOf.GetOrAdd(component.GetType(), ReferencesOf))
            {
                if (typeof(Delegate).IsAssignableFrom(field.FieldType) != handlers || field.GetValue(component) is not { } value) continue;
                var followed = value is Delegate handler ? Follow(handler) : Follow(value);
                if (!ReferenceEquals(followed, value)) field.SetValue(component, followed);
            }
        }

        /// <summary>The copy of something that a component holds, or the thing itself where both may share it.</summary>
        private object Follow(object value)
        {
            if (copies.TryGetValue(value, out var known)) return known;
            if (value is Array array)
            {
                var elements = (Array)array.Clone();
                // Entered before its elements are followed, so an array that contains itself finds
                // its copy instead of recursing without end.
                copies[array] = elements;
                // These stay shallow copies: the loop's single index would throw on more than one
                // dimension, and value elements are copied already.
                if (array.Rank > 1 || array.GetType().GetElementType()!.IsValueType) return elements;
                for (var i = 0; i < elements.Length; i++)
                    if (elements.GetValue(i) is { } element) elements.SetValue(Follow(element), i);
                return elements;
            }
            var type = value.GetType();
            // A class that merely derives from a list, such as Rows : List<Node>, isn't generic
            // itself and is shared.
            if (!type.IsGenericType) return value;
            if (type.GetGenericTypeDefinition() == typeof(List<>))
            {
                var list = (IList)Activator.CreateInstance(type)!;
                copies[value] = list;
                foreach (var element in (IList)value) list.Add(element is null ? null : Follow(element));
                return list;
            }
            if (type.GetGenericTypeDefinition() == typeof(Dictionary<,>))
            {
                // The comparer goes along, or a dictionary that ignores case would lose that in
                // the copy.
                var dictionary = (IDictionary)Activator.CreateInstance(type, type.GetProperty("Comparer")!.GetValue(value))!;
                copies[value] = dictionary;
                foreach (DictionaryEntry entry in (IDictionary)value)
                {
                    dictionary.Add(Follow(entry.Key), entry.Value is null ? null : Follow(entry.Value));
                }
                return dictionary;
            }
            return value;
        }

        private Delegate Follow(Delegate handler)
        {
            // Each call is followed alone: of two handlers, one on a component in the tree moves
            // to its copy, while one on a component outside stays.
            var calls = handler.GetInvocationList();
            var followed = Array.ConvertAll(calls, call =>
                call.Target is { } target && FollowTarget(target) is var copy && !ReferenceEquals(copy, target)
                    ? Delegate.CreateDelegate(call.GetType(), copy, call.Method)
                    : call);
            return calls.SequenceEqual(followed) ? handler : Delegate.Combine(followed)!;
        }

        /// <summary>A handler belongs to a component, or to the variables that a lambda has caught: an object of the compiler's.</summary>
        private object FollowTarget(object target)
        {
            if (copies.TryGetValue(target, out var known)) return known;
            if (!target.GetType().IsDefined(typeof(CompilerGeneratedAttribute), false)) return target;
            var caught = Clone.Invoke(target, null)!;
            // Two lambdas that share caught variables must share them in the copy too, so the
            // second finds this entry.
            copies[target] = caught;
            foreach (var field in FieldsOf.GetOrAdd(target.GetType(), ReferencesOf))
            {
                if (field.GetValue(caught) is not { } value) continue;
                field.SetValue(caught, value is Delegate handler ? Follow(handler) : FollowTarget(value));
            }
            return caught;
        }

        private static FieldInfo[] ReferencesOf(Type type)
        {
            var fields = new List<FieldInfo>();
            // Private fields of base classes show only on the class that declares them, hence the
            // climb. It stops before Component, whose own fields, already set for the copy, must
            // not be rewired.
            for (var at = type; at is not null && at != typeof(Component) && at != typeof(object); at = at.BaseType)
            {
                fields.AddRange(at.GetFields(Own)
                    .Where(field => !field.FieldType.IsValueType && field.FieldType != typeof(string)));
            }
            return [.. fields];
        }
    }
}
