using Engine.Scene;
using MoonSharp.Interpreter;

namespace Client.App.Scripts;

/// <summary>Lets a table of a script drive a node, by its functions "start", "update" and "ondestroy".</summary>
public sealed class LuaBehaviour : Component
{
    string name = "";
    Table? luaTable;
    Closure? updateLua;

    public void Initial(string name, Table luatable) => (this.name, luaTable, updateLua) = (name, luatable, luatable.Get("update").Function);

    public Table? GetLuaTable() => luaTable;

    protected override void Started()
    {
        if (luaTable is { } table)
            LuaManager.Instance.CallMemberOnce(table, "start");
    }

    protected override void Update(Time time)
    {
        // One that fails would fail again with every frame.
        if (updateLua is { } update && !LuaManager.Instance.Call(update, $"{name}.update"))
            updateLua = null;
    }

    protected override void Destroyed()
    {
        updateLua = null;
        if (luaTable is { } table)
            LuaManager.Instance.CallMemberOnce(table, "ondestroy");
    }
}
