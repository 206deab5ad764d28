namespace Tovin.Toolbox.Network;

/// <summary>The base of a bridge to a web page that hosts the program. What it carries is up to the host.</summary>
public class WebGLCommunication;
