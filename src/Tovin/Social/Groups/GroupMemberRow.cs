/*
 * SetData builds the whole row from one member: a wrapping line with the name and, for an owner or
 * moderator, a badge. Without a tap action that line sits in a plain border; with one it becomes
 * the content of a button that passes the member back to the caller.
 */
using Avalonia;
using Avalonia.Automation;
using Avalonia.Controls;
using Avalonia.Layout;
using Avalonia.Media;

namespace Tovin.Social;

/// <summary>Somebody in a group, with a badge for its owner and its moderators.</summary>
public class GroupMemberRow : Decorator
{
    /// <param name="onTap">None for the user's own row, which is no button.</param>
    public void SetData(GroupMember member, Action<GroupMember>? onTap)
    {
        var name = RelationshipExtensions.NameOrNumber(member.DisplayName, member.UserId);
        var role = member.CanModerate ? L.Get(member.IsOwner ? "MenuGroupDetail_Owner_Badge" : "MenuGroupDetail_Moderator_Badge") : null;
        var line = new WrapPanel { ItemSpacing = 8, VerticalAlignment = VerticalAlignment.Center };
        line.Children.Add(new TextBlock { Classes = { "Text" }, TextWrapping = TextWrapping.Wrap, Text = name });
        if (role != null)
            line.Children.Add(new ContentControl { Classes = { "badge", "role" }, Content = role });
        if (onTap == null)
        {
            Child = new Border { MinHeight = 56, Padding = new Thickness(16, 11), Child = line };
            return;
        }
        var button = new Button { Classes = { "row" }, Content = line };
        Look.SetEndIcon(button, FluentIcons.Common.Symbol.ChevronRight);
        // The button's content is a panel and not a text, so its accessible name is put together
        // here: "Ana" for a plain member, "Ana, " and the badge text for an owner.
        AutomationProperties.SetName(button, role == null ? name : $"{name}, {role}");
        button.Click += (_, _) => onTap(member);
        Child = button;
    }
}
