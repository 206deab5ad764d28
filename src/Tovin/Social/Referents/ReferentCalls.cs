/*
 * Defines the web calls that list and remove emergency contacts and that list and create mail
 * invitations, each class fixing the verb, the path and how an answer becomes objects.
 */
namespace Tovin.Social;

/// <summary>Lists who gets the user's alerts.</summary>
public sealed class WebServiceApiReferentsList()
    : WebServiceApiBase<List<Referent>>(RequestType.GET, $"/me/referents", Answer.Object(list => list.NeedList("items", data => new Referent(data))));

/// <summary>Removes an emergency contact, who is told so.</summary>
public sealed class WebServiceApiReferentDelete(string id) : WebServiceApiBase(RequestType.DELETE, $"/me/referents/{id}");

public sealed class WebServiceApiReferentInvitesList() : WebServiceApiBase<List<ReferentInvite>>(
    RequestType.GET, $"/me/referent-invites", Answer.Object(list => list.NeedList("items", data => new ReferentInvite(data))));

/// <summary>
/// Sends both values as given; PopupInviteReferent trims and checks them before it builds the call.
/// </summary>
public sealed class WebServiceApiReferentInviteCreate(string name, string email) : WebServiceApiBase<ReferentInviteResult>(
    RequestType.POST, $"/me/referent-invites", Answer.Object(data => new ReferentInviteResult(data)), new() { ["name"] = name, ["email"] = email });
