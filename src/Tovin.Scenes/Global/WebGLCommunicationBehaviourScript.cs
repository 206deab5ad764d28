using Tovin.Scenes.Model;

namespace Tovin.Scenes.Global;

/// <summary>The base of a scene's end of a bridge to a hosting web page. What it carries is up to the host.</summary>
public class WebGLCommunicationBehaviourScript : Behaviour;
