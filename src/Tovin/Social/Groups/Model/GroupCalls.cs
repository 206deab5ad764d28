namespace Tovin.Social;

/// <summary>Lists the user's groups, all or those of one type.</summary>
public sealed class WebServiceApiGroupsList : WebServiceApiBase<Paged<Group>>
{
    public WebServiceApiGroupsList(string? type, int limit, int offset)
        : base(RequestType.GET, $"/groups", Answer.Page(map => new Group(map)))
    {
        AddQuery("type", type);
        AddQuery("limit", limit);
        AddQuery("offset", offset);
    }
}

/// <summary>Reads one group.</summary>
public sealed class WebServiceApiGroupGet(int groupId) : WebServiceApiBase<Group>(RequestType.GET, $"/groups/{groupId}", Answer.Object(map => new Group(map)));

/// <summary>Lists all members of a group.</summary>
public sealed class WebServiceApiGroupMembersList(int groupId) : WebServiceApiBase<List<GroupMember>>(
    RequestType.GET, $"/groups/{groupId}/members", Answer.Object(list => list.NeedList("items", map => new GroupMember(map))));

/// <summary>Makes a group with its chat; the user owns it.</summary>
public sealed class WebServiceApiGroupCreate(string name, string type)
    : WebServiceApiBase<Group>(RequestType.POST, $"/groups", Answer.Object(map => new Group(map)), new() { ["name"] = name, ["type"] = type });

/// <summary>Renames a group.</summary>
public sealed class WebServiceApiGroupPatch(int groupId, string name) : WebServiceApiBase(RequestType.PATCH, $"/groups/{groupId}", new() { ["name"] = name });

/// <summary>Deletes a group with all its messages.</summary>
public sealed class WebServiceApiGroupDelete(int groupId) : WebServiceApiBase(RequestType.DELETE, $"/groups/{groupId}");

/// <summary>Adds one of the user's contacts to a group.</summary>
public sealed class WebServiceApiGroupMemberAdd(int groupId, int userId, string role = GroupMember.ROLE_MEMBER)
    : WebServiceApiBase(RequestType.POST, $"/groups/{groupId}/members", new() { ["user_id"] = userId, ["role"] = role });

/// <summary>Takes somebody out of a group.</summary>
public sealed class WebServiceApiGroupMemberRemove(int groupId, int userId) : WebServiceApiBase(RequestType.DELETE, $"/groups/{groupId}/members/{userId}");

/// <summary>Finds or makes the group, and with it the chat, of the user and one contact.</summary>
public sealed class WebServiceApiGroupDirect(int friendId) : WebServiceApiBase<Group>(
    RequestType.POST, $"/groups/direct", Answer.Object(answer => new Group(answer.NeedObject("group"))), new() { ["friend_id"] = friendId });
