using Avalonia.Controls;
using Avalonia.Input;
using Avalonia.Interactivity;

namespace Tovin.Ui;

/// <summary>Codes that developers type into the window. What is typed into a text field is never looked at.</summary>
public sealed class CheatCodes
{
    private readonly InterfaceDelegate<ICheatCode> m_cheatCodeCbk = new();
    private readonly List<ISpecialCheatCode> m_specialCheatCodeCbk = [];
    private string m_sKeys = "";
    private long _lastKeyTime;

    public CheatCodes(TopLevel window, Lifetime lifetime) => lifetime.Keep(window.AddDisposableHandler(
        InputElement.TextInputEvent,
        (_, e) =>
        {
            if (e.Source is not TextBox)
                Array.ForEach(e.Text?.ToCharArray() ?? [], OnTextInput);
        },
        RoutingStrategies.Tunnel));

    public interface ICheatCode
    {
        /// <param name="nCode">The code's place in <see cref="m_sCodeList"/>.</param>
        void OnCheatCode(int nCode);
    }

    public interface ISpecialCheatCode
    {
        /// <summary>Gets the prefix and what was typed after it, and says whether it takes them.</summary>
        bool OnSpecialCheatCode(string sLeftCode, string sRightCode);
    }

    public List<string> m_sCodeList { get; } = [];

    /// <summary>Codes with a free part: for each prefix, in lower case, the whole length.</summary>
    public Dictionary<string, int> m_dictSpecialCodes { get; } = [];

    /// <summary>After so many seconds without a key a code begins anew.</summary>
    public float m_fClearDelay { get; set; } = 1;

    public bool m_bIsEnabled { get; set => (field, m_sKeys) = (value, value == field ? m_sKeys : ""); } = true;

    private bool isStale => Clock.provider.GetElapsedTime(_lastKeyTime).TotalSeconds > m_fClearDelay;

    public void AddCheatCodeCbk(ICheatCode cbk) => m_cheatCodeCbk.AddListener(cbk);

    public void RemoveCheatCodeCbk(ICheatCode cbk) => m_cheatCodeCbk.RemoveListener(cbk);

    /// <summary>Makes it the only listener for plain codes.</summary>
    public void SetCheatCodeCbk(ICheatCode cbk)
    {
        m_cheatCodeCbk.Clear();
        AddCheatCodeCbk(cbk);
    }

    public void AddSpecialCheatCodeCbk(ISpecialCheatCode cbk) => m_specialCheatCodeCbk.Add(cbk);

    public void RemoveSpecialCheatCodeCbk(ISpecialCheatCode cbk) => m_specialCheatCodeCbk.Remove(cbk);

    public int GetKeysLength() => isStale ? 0 : m_sKeys.Length;

    /// <summary>Tells the listeners of the code that the whole text is. False when it is none, or nobody takes it.</summary>
    public bool TestInputKeys(string sKeys)
    {
        if (m_sCodeList.FindIndex(code => code.ToLowerInvariant() == sKeys) is >= 0 and var index)
        {
            foreach (var listener in m_cheatCodeCbk)
                listener.OnCheatCode(index);
            return true;
        }
        var prefix = m_dictSpecialCodes.FirstOrDefault(code => code.Value == sKeys.Length && sKeys.StartsWith(code.Key, StringComparison.Ordinal)).Key;
        return prefix != null && m_specialCheatCodeCbk.ToList().Count(listener => listener.OnSpecialCheatCode(prefix, sKeys[prefix.Length..])) > 0;
    }

    private void OnTextInput(char key)
    {
        if (!m_bIsEnabled || char.IsControl(key))
            return;
        m_sKeys = (isStale ? "" : m_sKeys) + char.ToLowerInvariant(key);
        _lastKeyTime = Clock.provider.GetTimestamp();
        if (TestInputKeys(m_sKeys))
            m_sKeys = "";
    }
}
