/*
 * Serves the two-step web form on which an invited person proves a mobile number. The token in the
 * address leads FindAsync to an invitation that is neither revoked nor lapsed, and the rows it
 * returns decide which page comes next. A posted phone number goes to SendCodeAsync, which stores
 * a hashed code and texts it; a posted code goes to CheckCode, which marks the invitation as
 * accepted. The progress is kept on the invitation itself, so the pages carry no state besides the
 * token.
 */
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Routing;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>Where an outside person accepts to be an emergency contact: a phone number, then the code that was sent to it.</summary>
sealed class InvitePage(Database db, OutboxFolder outbox, RateLimits limits, TimeProvider time)
{
    public const string Path = "/referent-invite";

    /// <summary>
    /// Unknown, revoked and lapsed tokens all get this same page, so the answer does not tell which
    /// of them it was.
    /// </summary>
    private static readonly HtmlPage DeadLink =
        new("Ce lien n’est plus valable", "<p>La personne qui vous a écrit peut vous envoyer une nouvelle invitation.</p>", 404);

    private DateTime Now => time.GetUtcNow().UtcDateTime;

    public static void Map(IEndpointRouteBuilder routes)
    {
        routes.MapGet(Path, (string? token, InvitePage page) => page.ShowAsync(token));
        // The transaction begins later because AnswerAsync starts it itself, once the form has
        // been read.
        routes.MapPost(Path, (string? token, HttpRequest request, InvitePage page) => page.AnswerAsync(token, request))
            .WithMetadata(new HtmlForm()).InOneTransaction(beginsLater: true);
    }

    private async Task<HtmlPage> ShowAsync(string? token) => await FindAsync(token) switch
    {
        null => DeadLink,
        ({ Status: ReferentInvite.Accepted }, var from) => Thanks(from),
        var (_, from) => PhoneForm(from),
    };

    private async Task<HtmlPage> AnswerAsync(string? token, HttpRequest request)
    {
        var form = await request.ReadUploadAsync(); // before the transaction: a slow browser must keep nobody waiting
        await db.BeginInTurnAsync();
        // The mere presence of a "code" field marks the second step, so an empty code still counts
        // as a try and does not send a new message.
        return await FindAsync(token) switch
        {
            null => DeadLink,
            ({ Status: ReferentInvite.Accepted }, var from) => Thanks(from),
            var (invite, from) when form.ContainsKey("code") => CheckCode(invite, from, form["code"].ToString()),
            var (invite, from) => await SendCodeAsync(invite, from, form["phone"].ToString()),
        };
    }

    private async Task<HtmlPage> SendCodeAsync(ReferentInvite invite, string from, string typed)
    {
        var digits = string.Concat(typed.Where(sign => !char.IsWhiteSpace(sign) && sign is not ('.' or '-')));
        // The double zero must be matched first, since the single zero would match it too. "06 12
        // 34 56 78" becomes "+33612345678", "0033 6…" becomes "+336…", and a number that begins
        // with + stays as it is.
        var phone = digits switch { ['0', '0', .. var rest] => "+" + rest, ['0', .. var rest] => "+33" + rest, _ => digits };
        if (!PhoneRoutes.IsMobile(phone))
            return PhoneForm(from, "Ce n’est pas un numéro de portable. Exemple : 06 12 34 56 78.", typed);
        // Taken only after the number has passed the check, so a typing mistake uses up none of
        // the invitation's codes.
        if (!limits.TryTake(RateLimit.PhoneCodes, $"invitation {invite.Id}"))
            return PhoneForm(from, "Trop de codes ont été demandés. Réessayez dans une demi-heure.", typed, 429);
        // A new code replaces the last one and sets the tries back to zero. Only its hash is
        // stored, so the text message is the one place where it can be read.
        var code = PhoneRoutes.CreateCode();
        (invite.Phone, invite.CodeHash, invite.CodeTries, invite.CodeEndsAt) = (phone, Secret.Hash(code), 0, Now + PhoneRoutes.CodeLife);
        await outbox.SendSmsAsync("code", phone, $"Votre code Tovin : {code}. Il est valable 30 minutes.");
        return CodeForm(phone);
    }

    private HtmlPage CheckCode(ReferentInvite invite, string from, string code)
    {
        // The order matters: the try is counted only when a number is set and the code has not
        // lapsed. The count goes up before the comparison, so try number MaxTries is still checked
        // and the next one is turned away, even with the right code.
        if (invite.Phone is null || invite.CodeEndsAt <= Now || ++invite.CodeTries > PhoneRoutes.MaxTries)
            return PhoneForm(from, "Ce code n’est plus valable. Demandez-en un nouveau.");
        if (invite.CodeHash != Secret.Hash(code.Trim()))
            return CodeForm(invite.Phone, "Ce n’est pas le bon code.");
        (invite.Status, invite.CodeHash) = (ReferentInvite.Accepted, null);
        return Thanks(from);
    }

    /// <summary>The invitation with the name of who sent it, ready for HTML.</summary>
    private async Task<(ReferentInvite Invite, string From)?> FindAsync(string? token)
    {
        // The table holds only the token's hash, so the incoming token is hashed before the
        // lookup.
        var hash = Secret.Hash(token ?? "");
        var found = await db.ReferentInvites.Where(invite => invite.TokenHash == hash && invite.Status != ReferentInvite.Revoked && invite.EndsAt > Now)
            .Join(db.Accounts, invite => invite.AccountId, account => account.Id, (invite, account) => new { invite, account }).FirstOrDefaultAsync();
        return found is null ? null : (found.invite, HtmlPage.Text(found.account.DisplayName));
    }

    /// <summary>
    /// The sender's name arrives ready for HTML from FindAsync and must not be encoded again, while
    /// the typed number is encoded here. The status counts only when there is a problem; without
    /// one the page answers 200.
    /// </summary>
    private static HtmlPage PhoneForm(string from, string problem = "", string typed = "", int status = 400) => new("Devenir contact d’urgence", $"""
        <p>{from} aimerait pouvoir vous envoyer une alerte par SMS quand ça ne va pas. Pour accepter, indiquez votre numéro.</p>
        {Warning(problem)}<form method="post">
        <label for="phone">Votre numéro de portable</label>
        <input id="phone" name="phone" type="tel" autocomplete="tel" value="{HtmlPage.Text(typed)}" required autofocus>
        <button>Recevoir un code par SMS</button>
        </form>
        <p>Pour refuser, il n’y a rien à faire.</p>
        """, problem == "" ? 200 : status);

    /// <summary>
    /// The form has no action, so it posts to the same address and keeps the token. The empty link
    /// reloads that address with GET, which leads back to the phone form.
    /// </summary>
    private static HtmlPage CodeForm(string phone, string problem = "") => new("Entrez votre code", $"""
        {Warning(problem)}<form method="post">
        <label for="code">Le code à 6 chiffres envoyé au {HtmlPage.Text(phone)}</label>
        <input id="code" name="code" inputmode="numeric" autocomplete="one-time-code" required autofocus>
        <button>Accepter l’invitation</button>
        </form>
        <p><a href="">Changer de numéro ou demander un autre code</a></p>
        """, problem == "" ? 200 : 400);

    private static HtmlPage Thanks(string from) => new("Merci", $"<p>Vous êtes maintenant contact d’urgence pour {from}.</p>");

    /// <summary>
    /// The text goes into the page as it stands, so callers must pass fixed sentences and never
    /// something a visitor typed.
    /// </summary>
    private static string Warning(string problem) => problem == "" ? "" : $"<p role=\"alert\"><strong>{problem}</strong></p>";
}
