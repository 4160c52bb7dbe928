-- The camera follows an army that marches, attacks another one with a skill and then a castle, loses men and dies.
-- A finger drags a second one:
--   ./run --step 0.05 --script content/samples/armies.lua
-- It says among others, in this order:
--   It marches
--   WALK with 18 soldiers
--   It fights an army
--   IN_FIGHT with 18 soldiers; its plate says 150
--   Its skill shows an area of radius 3
--   Another army has struck them and gone: they fight army 42
--   It fights a castle
--   It has fallen
--   A finger drags an army
--   The army walks to where it was dropped
--   WALK with 6 soldiers
--   IDLE with 6 soldiers
local Vec2, Vec3 = Client.engine.Vec2, Client.engine.Vec3
local Say, Frames, Seconds = Game.Say, Game.Frames, Game.Seconds
local world, home = Client.BigWorldManager.Instance, GetPlayerPos()
local Kind = Client.ArmType
local one, three = 1, 2   -- groups of so many formations

local stages = {}
for name, number in pairs(Client.GameDefine.ArmRState) do stages[number] = name end

local function Spawn(uid, kind, group, men, place, isOwn)
  world:SpwanArmyByFormat(uid, group, men, 0, kind, Vec3(place.x, 0, place.y), isOwn, Vec2(1, 0), false)
end

local function Tell(uid)
  local view, plate = Client.ArmManager.Instance:GetRArmy(uid), Armies.plates[uid]
  local at = plate and plate.model.Root:localPosition() or Vec3(0, 0, 0)
  Say("  %s with %d soldiers; its plate says %s at %.0f, %.0f", stages[view._curRState], #Armies.Soldiers(uid),
      plate and plate.text.text or "nothing", at.x, at.y)
end

local function Watch(uid, seconds)
  for _ = 1, seconds do
    Seconds(1)
    Tell(uid)
  end
end

Client.TaskManager.CreateTask(function()
  while not World.ready do Frames(1) end
  Seconds(2)   -- until the rest of the sample is silent
  world:MoveCameraToPosImmediate(Vec3(home.x, 0, home.y), 40)
  Frames(5)
  local army, monsters, second, castle = 42, 43, 44, 2001
  Spawn(army, Kind.HUMEN, three, 180, home + Vec2(-15, 0), true)
  Spawn(monsters, Kind.MONSTER, one, 60, home, false)
  world:SpawnCastle(castle, 1, Vec3(home.x, 0, home.y + 15), false, 102, nil, 1, 1, 0)
  Seconds(2)

  world:MoveCameraToLegionNodeObject(army, 1, 40)
  Say("It marches")
  Armies.Attack(army, monsters, true)
  Watch(army, 2)
  Say("It fights an army")
  world:UpdateArmyBlood(army, 30)
  world:UpdateArmyBlood(monsters, 50)
  Watch(army, 2)
  local struck, circle = world:GetArmyPos(monsters), 1
  world:UpdateSkill(army, 1, circle, { struck.x, struck.y, 3 })
  local area
  repeat   -- until it is loaded
    Frames(1)
    area = Client.engine.SceneObject.find("SkillRoot/skillEffect/skill_area(Clone)")
  until area
  Say("Its skill shows an area of radius %.0f", area:component("Indicator").Radius)
  Watch(army, 2)
  Spawn(second, Kind.HUMEN, one, 60, home + Vec2(0, -8), true)
  Armies.Attack(second, monsters, true)
  Seconds(2)
  Armies.Remove(second)
  Say("Another army has struck them and gone: they fight army %s", Armies.enemies[monsters])
  Armies.Remove(monsters)

  Armies.Attack(army, castle, false)
  Watch(army, 2)
  Say("It fights a castle")
  world:UpdateArmyBlood(army, 150)
  Watch(army, 2)

  world:UpdateArmyBlood(army, 180)
  Armies.EndFight(army)
  world:ChangeToDeathStatue(army, "fallen", {}, {}, {}, {})
  Say("It has fallen")
  Watch(army, 1)
  Armies.Remove(army)

  local center = world:GetCameraViewPortCenter()   -- the camera has stayed where the army fell
  Spawn(second, Kind.HUMEN, one, 60, center - Vec2(5, 0), true)
  Seconds(1)
  Say("A finger drags an army")
  local goal = Vec3(center.x + 5, 0, center.y)
  Game.Drag(world:GetArmyClientScreenPos(second), world:ConvertWorldPosToScreenPos(goal))
  Say("The army walks to where it was dropped")
  Watch(second, 3)
  Client.SDKManager.Instance:QuitGame()
end)
