using Engine.Scene;
using Shared.Util;

namespace Client.App;

/// <summary>The game's scripts. They hear of panels and events and may open windows, but reach nothing outside the game.</summary>
public sealed class LuaManager : Singleton<LuaManager>
{
    public void Init() { }
    public void CallFunction(string function, params object?[] args) { }
    public void OnOpenWindows(string luaClass, Node panel) { }
    public void OnCloseWindows(string luaClass) { }
    public void OnCloseAllWindows() { }
    public void OnProtocol(string sEventName, object?[] args) { }
}
