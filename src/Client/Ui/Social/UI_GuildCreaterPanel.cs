/*
 * Lets the player found a guild, from the filled-in form to the requests that go out. OnInit
 * prepares the GuildForm and the widgets once, and Create runs on the button and reads them afresh
 * at each click. The form keeps level, badge and join style, while name, welcome words and task
 * difficulty come straight from the widgets.
 */
using System.Globalization;
using Client.Api;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Ui.Social;

/// <summary>A guild of one's own.</summary>
public sealed partial class UI_GuildCreaterPanel : UIBase
{
    const int Price = InitValueDefs.CreateGuildCostMoney, ShortestName = InitValueDefs.ShortestGuildName, LongestName = InitValueDefs.LongestGuildName, FirstLevel = 24;

    GuildForm form = null!;

    public override void OnInit()
    {
        form = new((minLevelLeft, minLevelRight, enterMinLevel), (applyTypeLeft, applyTypeRight, applyTypeText), guildIconPrefab, chosenBadge);
        createrSpend.Text = GameCommon.Count(Price);
        // Create sends the index of the chosen option, 0 for normal and 1 for difficulty, so the
        // order of these two is part of the request.
        guildTaskDropDown.Options = [LanguageManager.GetValue("Common_Normal"), LanguageManager.GetValue("Common_Difficulty")];
        guildTaskDropDown.Value = 0;
        createrButton.Clicked = Create;
        form.Show(FirstLevel, EGuildJoinStyle.Request, GameTables.Current.GuildBadge.First().ID);
    }

    void Create()
    {
        var name = guildCreaterinput.Text.Trim();
        // The first check that fails gives the only message. The price comes last, so that
        // IsMaterialEnough is asked only for a guild that passes all else.
        if (GameCommon.GetStringLength(name) is < ShortestName or > LongestName)
            GameCommon.Refuse("Guild_CreateGuildError08");
        else if (!Names.IsReadable(name))
            GameCommon.Refuse("PlayerInfo_ChangeName_Error_Prompt");
        else if (AClientApis.myAvatar!.vipData.CreatGuild != 1)
            GameCommon.Confirm(LanguageManager.GetValue("CreatGuild_VipLevelTips"), GameCommon.CommonVIPNotLevel);
        else if (GameCommon.IsMaterialEnough(ResourceType.Diamonds, Price, autoBuy: true))
        {
            AClientApis.OnGuildUpdate([new ParamUpdate { paramHash = ParamNameDefs.GetIndex("gtdn"), paramValue = guildTaskDropDown.Value.ToString(CultureInfo.InvariantCulture) }]);
            AClientApis.OnCreateGuild(name, form.minLevel, form.curIndex, form.joinStyle, welcomewordsInput.Text, "");
        }
    }
}
