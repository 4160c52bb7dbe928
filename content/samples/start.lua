-- What the player finds at home: his city, a neighbour, and an army that marches out against monsters. `./run` begins
-- so, unless another script is named:
--   ./run --step 0.05 --seconds 60 --script content/samples/start.lua
-- It says among others, in this order:
--   This is your city
--   The army marches out
--   The monsters are beaten
--   The army is at home again
local Vec2, Vec3 = Client.engine.Vec2, Client.engine.Vec3
local Say, Frames, Seconds = Game.Say, Game.Frames, Game.Seconds
local home, world = GetPlayerPos(), Client.BigWorldManager.Instance

local function Neighbour()
  Castles.known[2003] = { kind = 101, place = Vec3(home.x + 11, 0, home.y + 6) }
  Castles.Show(home, Vec2(100, 100))
end

-- Each second costs the monsters six men, and the army one.
local function March()
  local army, monsters, men = 42, 43, 60
  local function Spawn(uid, kind, group, x, isOwn)
    world:SpwanArmyByFormat(uid, group, men, 0, kind, Vec3(home.x + x, 0, home.y), isOwn, Vec2(1, 0), false)
  end
  Spawn(army, Client.ArmType.HUMEN, 1, 5, true)
  Spawn(monsters, Client.ArmType.MONSTER, 5, 18, false)
  Seconds(5)   -- for a look at the city
  world:MoveCameraToLegionNodeObject(army, 1, 45)
  Say("The army marches out")
  Armies.Attack(army, monsters, true)
  while not world:IsInFight(army) do Frames(1) end
  for lost = 1, 10 do
    Seconds(1)
    world:UpdateArmyBlood(army, lost)
    world:UpdateArmyBlood(monsters, 6 * lost)
  end
  Armies.Remove(monsters)
  Say("The monsters are beaten")
  Armies.March(army, home + Vec2(5, 0), function()
    world:CancelTrackNodeObject()   -- the player may look around
    Say("The army is at home again")
    world:MoveCameraToPosImmediate(Vec3(home.x, 0, home.y), 12)
  end)
end

Client.TaskManager.CreateTask(function()
  while not World.ready do Frames(1) end
  City.Settle(Vec3(home.x, 0, home.y))
  World.AwaitCurtain()
  Say("This is your city")
  Neighbour()
  March()
end)
