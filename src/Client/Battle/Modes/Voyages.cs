using Client.Api;
using Client.Battle.Flow;
using Client.Ui.Pve;
using Shared.Battle;
using Shared.Tables;

namespace Client.Battle.Modes;

/// <summary>Voyages are sailed leg by leg; the server names who waits on each.</summary>
static class Voyages
{
    public static BattlePlan? Leg(SceneManager scenes)
    {
        if (GameTables.Current.EndlessDoungon.GetElement(scenes.id) is not { } voyage || Opponents.Arrange(GameTables.Current, scenes.monsters) is not { Count: > 0 } monsters)
            return null;
        var (leg, avatar, places) = (scenes.stageId, AClientApis.myAvatar!, GameTables.Current.SceneList.Select(static place => place.ID).ToList());
        var request = OwnTeam.Saved(InitValueDefs.TowerHeroQueueType);
        request.teamAStartSkills = scenes.randomDuffId > 0 ? [scenes.randomDuffId] : [];
        return new()
        {
            StageId = voyage.ID,
            Title = LanguageManager.GetValue(voyage.EventName),
            Bouts = [() => Enemies.Fight(request, [new(monsters, [])])],
            Places = [places[leg % places.Count]],
            Hud = new()
            {
                SpeedKey = $"pveReplicaSpeed{avatar.AvatarID}", AutoKey = $"pveReplicaAutoState{avatar.AvatarID}", Speed = 1,
                CanChooseSpeed = true, CanChooseAuto = true, ShowsDrops = true,
            },
            Report = outcome => AClientApis.OnEndDungeon(voyage.ID, leg, outcome.Grade),
            Mention = OwnTeam.MentionCombos,
            Rewards = scenes.clearanceReward,
            Win = new() { Exp = voyage.SucExp, HeroExp = voyage.SucExp, ShowsStars = true, ShowsBonus = true, Next = () => NextLeg(voyage, leg + 1) },
            Return = () => UIManager.Instance.Open<UI_PveMainMap>(map => map.ReturnToVoyage(voyage)),
        };
    }

    static Action? NextLeg(ZOR_Data_EndlessDoungon voyage, int leg) =>
        leg >= voyage.MaxStageCap - voyage.StartingLvl || AClientApis.myAvatar!.Energy < voyage.EnterEnergy + voyage.WinEnergy ? null : () =>
        {
            SceneManager.Instance.RecordReplicaStageId(voyage.ID, leg);
            AClientApis.OnEnterDungeon(voyage.ID, leg);
        };
}
