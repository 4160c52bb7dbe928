-- All skills and buffs of the shooting game, one after the other, on a stage: a hero, a mate and two enemies who only
-- stand there. It tells what each does, moment by moment:
--   ./run --step 0.05 --seconds 800 --script content/samples/skills.lua
-- It says among others, in this order:
--   Skill 102901
--   hero hits enemy1 by 30
--   Skill 911101
--   Buff 300101
--   The stage is empty
require("Game/SkillStage")
local Say, Frames = Game.Say, Game.Frames

-- What the player reads while a skill plays.
local what = {
  [100101] = "a mine waits for an enemy", [100201] = "strengthens the heroes", [100301] = "a shield",
  [100501] = "a dash and back", [100601] = "throws a healing when he is hurt", [100701] = "strikes three times and leaps back",
  [100901] = "a vortex draws enemies in", [101101] = "a blow, and a zone that weakens", [101201] = "strengthens whom they hurt",
  [101301] = "a shot from enemy to enemy", [101401] = "marks whom he hits", [101501] = "strengthens the hero",
  [101701] = "the drone fires a beam", [102301] = "a zone that slows", [102501] = "a burst around the hero",
  [102701] = "one aimed shot", [102801] = "strengthens the heroes", [102901] = "a blast after a while",
  [900101] = "sets the weakest hero on fire", [900301] = "blows itself up", [910101] = "spits globs that leave pools",
  [910201] = "strikes where heroes stood", [910301] = "a fan of shots", [910401] = "a ring of orbs",
  [910501] = "devours another monster", [910601] = "throws another monster", [910701] = "burrows, and comes up elsewhere",
  [910801] = "a stream out of its mouth", [910901] = "strikes six places", [911001] = "a dash past everybody",
  [911101] = "slams the ground", [911201] = "takes along whom it hits",
}
local gives = {
  [2201] = "a shield", [2401] = "harder attacks among enemies", [3201] = "a mark", [3701] = "some hits take a share of life",
  [4101] = "the less life, the less a hit takes", [5101] = "slow", [5201] = "burning", [5301] = "stronger", [5401] = "stunned",
  [5501] = "explodes at its end", [5601] = "draws attacks", [5701] = "heals", [5801] = "looks for no other target",
  [9401] = "slow", [9501] = "hurts", [9701] = "harder attacks", [9901] = "confused",
  [100101] = "strikes some enemies now and then", [100201] = "kills who has little life left", [100301] = "burning ground behind the hero",
  [100401] = "power at the first pause of a skill", [100501] = "faster after a while", [100601] = "heals by hits",
  [100801] = "harder hits with each victory", [100901] = "tougher with each victory", [101001] = "better with each treasure",
  [101201] = "takes life, and gives it back", [101301] = "power for who is hurt", [101401] = "heals who is nearly beaten",
  [101501] = "heals at its end", [101601] = "heals the weakest hero", [101701] = "power", [101801] = "the less life, the harder the hits",
  [101901] = "a shield for power", [102001] = "harder attacks with power", [102301] = "harder attacks with each victim",
  [102401] = "harder attacks for fallen heroes", [102601] = "a team of men is tougher", [102701] = "survives one deadly hit",
  [102801] = "circling blades", [103701] = "a better rifle", [103901] = "a longer light saber", [104001] = "a better laser", [104101] = "shots bounce off walls",
  [104201] = "a better shotgun", [104401] = "more life", [205202] = "weaker",
}

local function Show(name, seconds, places, hasBoss, act, text)
  SkillStage.Begin(places, hasBoss)
  SkillStage.Move(SkillStage.hero.subordinateList[1], 1.6, -0.5)   -- puts the drone beside the hero
  Shooter.Title(text and name .. ": " .. text or name)
  act()
  for _ = 1, seconds * 20 do
    Frames(1)
    SkillStage.Watch()
  end
  Say("%s%s", name, SkillStage.Story())
end

Client.TaskManager.CreateTask(function()
  while not World.ready do Frames(1) end
  local level = {}
  for key, value in pairs(Shooter.levels[1]) do level[key] = value end
  level.heroIdList, level.heroSkillIdList, level.maxTime = SkillStage.heroes, nil, 100000
  Shooter.levels.stage = level
  function ShootPlayerData.CheckCurFirstEnter() return false end   -- keeps away talks, and a camera that looks around
  Shooter.news[3] = function()   -- the line of the level's task names the stage instead
    if not Client.IsNull(Shooter.task) then Shooter.task.text = "All skills and buffs" end
  end
  local ready
  Shooter.Enter("stage", function() ready = true end)
  while not ready do Frames(1) end
  local units = Client.Vorn.ShootingGame.ShootGameManager.Instance.mapInfo.unitList
  for i = #units, 1, -1 do units[i] = nil end   -- no other enemy is born
  Frames(2)
  SkillStage.isSeen = true   -- whoever paints the stage sees it, too
  SkillStage.Open()

  for id = 100101, 911201, 100 do
    local skill = GetSkillNatvInfo(id)
    if skill then
      Show("Skill " .. id, id < 900000 and 6 or 9, { { 1.6, 2 }, { 3, 5 } }, id > 900000, function()
        if skill.skillType == 3 then return SkillStage.Use(id) end
        if id > 900000 then return SkillStage.Decide(SkillStage.enemies[1], id, SkillStage.hero) end
        SkillStage.hero:InitSkill { id }
        SkillStage.Decide(SkillStage.hero, id, SkillStage.enemies[1])
        SkillStage.Blows(4)
      end, what[id])
    end
  end
  for id = 2201, 400601, 100 do
    if GetBuffNatvInfo(id) then
      Show("Buff " .. id, 5, { { 1, 0.8 }, { 0, 4 } }, false, function()
        SkillStage.hero:ForceChangeHP(500)
        SkillStage.hero:ShowBlood()
        SkillStage.Give(SkillStage.hero, id)
        SkillStage.Blows(3)
      end, gives[id])
    end
  end
  Say("The stage is empty")
end)
