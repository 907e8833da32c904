/*
 * Lists the servers of one district at a time and lets the player change to another. OnShow starts
 * Begin, which downloads the list and has ShowServerListInfo group it; ChangleServerGroup then
 * fills the district and server buttons. A click on an open server dispatches SelectServerEvent,
 * which this panel hears as well: OnSelectServerEvent drops the old login, unless in the city, and
 * closes the panel. OnHide reports the server that GameMain holds by then.
 */
using Engine.Motion;
using Engine.Ui.Layouts;
using Shared.Net;

namespace Client.Startup.Login;

/// <summary>All servers by district. Whatever way it closes, it tells which server is chosen then.</summary>
[Panel(UITYPE.UI_SelectServer, "Game/UI/Login/UI_SelectServer")]
public sealed partial class UI_SelectServerProcessors : UIBase
{
    ILookup<string, ServerInfo> serverInfoGroup = Array.Empty<ServerInfo>().ToLookup(static server => server.district);
    List<string> districts = [];
    string? curSelectGroup;
    bool isDone;

    public override void OnShow()
    {
        base.OnShow();
        Listen<SelectServerEvent>(_ => OnSelectServerEvent());
        last.Node.Active = false;
        closeButton.Clicked = CloseUI;
        Run(Begin());
    }

    public override void OnHide()
    {
        // Set before the dispatch, because this panel listens for the same event: if still
        // registered, it would take the report for a new choice, disconnect and close again.
        isDone = true;
        ModuleEventManager.DispatchEvent(new SelectServerEvent(GameMain.Instance.curSelectServerId, GameMain.Instance.serverName));
    }

    IEnumerator<Wait> Begin()
    {
        yield return Wait.For(Run(ServerDirectory.DownLoadServerList()));
        ShowServerListInfo(GameMain.Instance.serverList!.list);
    }

    void ShowServerListInfo(IReadOnlyList<ServerInfo> servers)
    {
        serverInfoGroup = servers.ToLookup(server => server.district);
        districts = [.. serverInfoGroup.Select(district => district.Key)];
        // The first named district opens, in the order of the list: of "", "A" and "B" it is "A".
        // If none has a name, "" is used, and a lookup answers an unknown key with an empty
        // sequence.
        ChangleServerGroup(districts.Find(district => district != "") ?? "");
        if (servers.LastOrDefault(server => server.id == GameMain.Instance.LastLoginServer) is { } recent)
        {
            last.Node.Active = true;
            lastServerItem.SetServerInfo(recent);
        }
    }

    void ChangleServerGroup(string district)
    {
        // District buttons call back into this method. A click on the open district changes
        // nothing; another one refills both lists, which also moves the selection mark.
        if (district == curSelectGroup)
            return;
        curSelectGroup = district;
        selectGroupItem.Fill(districts, (button, group) => button.SetGroupInfo(group, group == district, ChangleServerGroup));
        serverItem.Fill([.. serverInfoGroup[district]], (button, server) => button.SetServerInfo(server));
    }

    /// <summary>Another server knows nothing of the old one's gateway, and the player says again who plays there.</summary>
    void OnSelectServerEvent()
    {
        if (isDone)
            return;
        isDone = true;

        // In the city the player still has to confirm, and plays on until then.
        if (!UI_SelectAvatar.IsInCity)
        {
            AConnections.Instance.Gateway.OnDisconnect(true);
            SdkPlugins.ClearLoginState();
        }

        CloseUI();
    }
}

public sealed partial class UI_ServerGroupItem : LayoutScript
{
    public void SetGroupInfo(string district, bool isSelected, Action<string> clicked)
    {
        groupText.Text = LanguageManager.GetValue(district);
        (selectImage.Node.Active, normalImage.Node.Active) = (isSelected, !isSelected);
        // Hands back the raw district, which is the key of the lookup, and not the translated
        // text.
        Node.Get<Engine.Ui.Button>()!.Clicked = () => clicked(district);
    }
}

public sealed partial class UI_ServerItem : LayoutScript
{
    public void SetServerInfo(ServerInfo server)
    {
        var isSelected = server.id == GameMain.Instance.curSelectServerId;
        (selectImage.Node.Active, selectServerImasge.Node.Active, normalImage.Node.Active) = (isSelected, isSelected, !isSelected);
        serverNameText.Text = LanguageManager.GetValue(server.name);
        newServerObejct.Node.Active = server.tag == "new";
        GameCommon.SetServerStatus(serverStateImage, server.status);
        // IsOpen is read at the click, not when the list is filled.
        Node.Get<Engine.Ui.Button>()!.Clicked = () =>
        {
            if (server.IsOpen)
                ModuleEventManager.DispatchEvent(new SelectServerEvent(server.id, server.name));
            else
                GameCommon.Refuse("ServerClosed");
        };
    }
}
