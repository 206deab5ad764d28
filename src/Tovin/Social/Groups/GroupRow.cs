/*
 * Wraps one button in a card and fills it through Bind, either from a group by way of SetData or
 * directly with texts and an action.
 */
using Avalonia.Controls;
using FluentIcons.Common;

namespace Tovin.Social;

/// <summary>A group in the list: its name, its type and how many are in it.</summary>
public class GroupRow : Border
{
    private readonly Button _rowButton = new() { Classes = { "row", "whole" } };
    private Action? _onClick;

    public GroupRow()
    {
        Classes.Add("card");
        (Child, Padding) = (_rowButton, default);
        Look.SetIcon(_rowButton, Symbol.PeopleTeam);
        Look.SetEndIcon(_rowButton, Symbol.ChevronRight);
        // Attached once and reads _onClick at the click, so a second Bind replaces the action
        // instead of adding another.
        _rowButton.Click += (_, _) => _onClick?.Invoke();
    }

    /// <summary>
    /// Lets styles written for Border match this subclass too.
    /// </summary>
    protected override Type StyleKeyOverride => typeof(Border);

    public void SetData(Group group, Action<Group> onClick) =>
        Bind(group.Name, $"{L.Get(group.LocKeyForType())} — {group.MemberCount}", () => onClick(group));

    public void Bind(string? name, string subtitle, Action onClick)
    {
        (_rowButton.Content, _onClick) = (name, onClick);
        Look.SetDetail(_rowButton, subtitle);
    }
}
