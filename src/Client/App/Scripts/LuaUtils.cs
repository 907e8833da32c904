using Engine.Scene;
using MoonSharp.Interpreter;
using Shared.Tables;

namespace Client.App.Scripts;

/// <summary>What scripts ask for by name.</summary>
public static class LuaUtils
{
    public static DynValue Include(string luaFile) => LuaManager.Instance.DoString(luaFile);

    /// <summary>A table of the game, such as "GameConfig"; null when it is not loaded.</summary>
    public static ZOR_Table_Base? GetTableData(string tablename) => GameMain.Instance.tableManager?.mDataTables.GetValueOrDefault($"ZOR_Table_{tablename}");
}

/// <summary>Ties scripts to what is on screen.</summary>
public static class ViewManager
{
    /// <summary>Has a script's table drive a node, in place of the one that did so far.</summary>
    public static LuaBehaviour? OpenView(Node? uiobject, string name, Table luatable)
    {
        if (!uiobject.Exists())
            return null;
        var view = uiobject.GetOrAdd<LuaBehaviour>();
        view.Initial(name, luatable);
        return view;
    }

    /// <summary>Finds a widget by the name of its node, anywhere below another, and by its class, such as "Label".</summary>
    public static Component? Find(Node? uiobject, string name, string type) =>
        uiobject.Exists() ? uiobject.AllBelow<Component>().FirstOrDefault(widget => widget.Node.Name == name && widget.GetType().Name == type) : null;
}
