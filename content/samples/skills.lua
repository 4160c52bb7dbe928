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

local function Show(name, seconds, places, hasBoss, act)
  SkillStage.Begin(places, hasBoss)
  Shooter.title.text = name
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
  local ready
  Shooter.Enter("stage", function() ready = true end)
  while not ready do Frames(1) end
  local units = Client.Vorn.ShootingGame.ShootGameManager.Instance.mapInfo.unitList
  for i = #units, 1, -1 do units[i] = nil end   -- nobody else is born
  Frames(2)
  SkillStage.isSeen = true   -- also by who paints it
  SkillStage.Open()

  for id = 100101, 911201, 100 do
    local skill = GetSkillNatvInfo(id)
    if skill then
      Show("Skill " .. id, id < 900000 and 6 or 9, { { 0, 2 }, { 3, 5 } }, id > 900000, function()
        if skill.skillType == 3 then return SkillStage.Use(id) end
        if id > 900000 then return SkillStage.Decide(SkillStage.enemies[1], id, SkillStage.hero) end
        SkillStage.hero:InitSkill { id }
        SkillStage.Decide(SkillStage.hero, id, SkillStage.enemies[1])
        SkillStage.Blows(4)
      end)
    end
  end
  for id = 2201, 400601, 100 do
    if GetBuffNatvInfo(id) then
      Show("Buff " .. id, 5, { { 1, 0.8 }, { 0, 4 } }, false, function()
        SkillStage.hero:ForceChangeHP(500)
        SkillStage.Give(SkillStage.hero, id)
        SkillStage.Blows(3)
      end)
    end
  end
  Say("The stage is empty")
end)
