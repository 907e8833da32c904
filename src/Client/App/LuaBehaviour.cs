using Engine.Scene;
using MoonSharp.Interpreter;

namespace Client.App;

/// <summary>Lets a table of a script drive a node, by its functions "start", "update" and "ondestroy".</summary>
public sealed class LuaBehaviour : Component
{
    Table? luaTable;

    public void Initial(string name, Table luatable) => luaTable = luatable;

    public Table? GetLuaTable() => luaTable;
}
