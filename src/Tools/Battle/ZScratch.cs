using System.Globalization;
using Shared.Battle;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;
namespace Tools.Battle;
public static class ZScratch
{
    public static void Run(GameTables tables, int count, string file)
    {
        var units = new BattleUnits(tables);
        var heroes = tables.HeroBase.Where(h => h.Enable == 1).ToList();
        var lines = new string[count];
        Parallel.For(0, count, new ParallelOptions { MaxDegreeOfParallelism = 3 }, i =>
        {
            var r = new SeededRandom(i + 1);
            var l = r.Next(10, 90);
            List<HeroInfo> a, b;
            (string, double) fa, fb;
            do { (a, fa) = Team(l); (b, fb) = i % 2 == 0 ? Team(l) : Monsters(l); } while (fa.Item2 / fb.Item2 is < 0.6 or > 1.66);
            var won = BattleCommand.Fight(tables, a, [b], i + 1) is not null;
            lines[i] = $"{(won ? 1 : 0)},{l},{fa.Item1},{fb.Item1}";
            (List<HeroInfo>, (string, double)) Team(int level)
            {
                var n = Math.Clamp(level + r.Next(-12, 13), 1, 95);
                var star = r.Next(1, 8); var cls = Math.Clamp((level + 5) / 10 + r.Next(-2, 3), 1, 8); var pieces = r.Next(0, 7); var tr = r.Next(3) == 0 ? 1 : r.Next(1, n + 1);
                var front = heroes.Where(h => h.StationType == 1).OrderBy(_ => r.Next()).Take(3).ToList();
                var back = heroes.Where(h => h.StationType == 2).OrderBy(_ => r.Next()).Take(2).ToList();
                var team = front.Select((h, s) => units.Hero(h.Id, s, n, star, cls, pieces, tr)).Concat(back.Select((h, s) => units.Hero(h.Id, 3 + s, n, star, cls, pieces, tr))).ToList();
                return (team, Read(team, $"{n},{star},{cls},{pieces},{tr}"));
            }
            (List<HeroInfo>, (string, double)) Monsters(int level)
            {
                var n = Math.Clamp(level + r.Next(-12, 13), 1, 95);
                var team = units.Waves(Opponents.Arrange(tables, Opponents.Draw(tables, n, r)))[0];
                return (team, Read(team, $"{n},0,0,0,0"));
            }
            (string, double) Read(List<HeroInfo> team, string head)
            {
                double[] x = new double[8];
                foreach (var h in team)
                {
                    var v = h.lParams.ToDictionary(p => p.paramHash, p => double.Parse(p.paramValue, CultureInfo.InvariantCulture));
                    double G(int k) => v.GetValueOrDefault(k);
                    x[0] += G(7); x[1] += G(10); x[2] += G(11); x[3] += G(13); x[4] += G(14); x[5] += G(15); x[6] += G(21);
                    x[7] += h.lSkills.Where(s => tables.SkillBase.GetElement(s.skillID)!.Type != 0).Sum(s => s.skillLevel);
                }
                return ($"{head},{team.Sum(t => t.fightPower)}," + string.Join(",", x.Select(y => y.ToString("0.#", CultureInfo.InvariantCulture))), team.Sum(t => t.fightPower));
            }
        });
        File.WriteAllLines(file, lines);
    }
}
