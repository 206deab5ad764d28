using Tovin.Scenes.Model;

namespace Tovin.Scenes.Singletons;

/// <summary>A common ancestor for components built on the toolkit.</summary>
public class CommonToolsBaseComponent : Behaviour;

/// <summary>A common ancestor for the components of flat interface elements.</summary>
public class CommonToolsBaseUIComponent : Behaviour;
