-- What marks armies and castles: a selection goes from one to the other, a finger presses the ground, dust follows
-- a march, a line points to its goal, and from afar one model stands for the army:
--   ./run --step 0.05 --script content/samples/marks.lua
-- It says among others, in this order:
--   The army wears mark_army, 1.5 wide
--   The castle wears mark_castle
--   The army wears nothing
--   The finger's mark is 0.6 wide
--   The army walks with gfx_common_dust
--   The army walks with gfx_common_dust, army_goal, army_line
--   From afar the army walks with army_far
local Vec2, Vec3, Select = Client.engine.Vec2, Client.engine.Vec3, Client.SelectType
local Say, Frames, Seconds, Find = Game.Say, Game.Frames, Game.Seconds, Client.engine.SceneObject.find
local world, home = Client.BigWorldManager.Instance, GetPlayerPos()
local army, castle = 42, 2001

local function NameOf(copy) return (copy:name():gsub("%(Clone%)", "")) end

-- The mark below an object of the map.
local function MarkOf(view)
  local holder = view.Target:find("selectType")
  return holder and holder:child(0)
end
local function Tell(who, view)
  local mark = MarkOf(view)
  Say("%s wears %s, %.1f wide", who, mark and NameOf(mark) or "nothing", mark and mark:localScale().x or 0)
end

local function Effects()
  local root, names = Client.ArmEffectManager.Instance:GetRoot(), {}
  for i = 0, root:childCount() - 1 do
    if root:child(i):object():active() then table.insert(names, NameOf(root:child(i))) end
  end
  return table.concat(names, ", ")
end

local function ShowSelections()
  local armyView = Client.ArmManager.Instance:GetRArmy(army)
  local castleView = Client.CastleManager.Instance:GetRCastle(castle)
  world:ShowSlelectEffect(army, Select.ArmSelect, "models/prefabs/mark_army", 1)
  Seconds(1)
  Tell("The army", armyView)
  world:ShowSlelectEffect(castle, Select.FriendCastle, "models/prefabs/mark_castle", 4)
  Seconds(1)
  Tell("The castle", castleView)
  Tell("The army", armyView)
  world:CloseSlelectEffect()
end

local function PressGround()
  local place = Vec3(home.x, 0, home.y - 5)
  world:ShowTerrainEffect(Select.PressTerrain, "models/prefabs/mark_army", place, 0, 1.2, 0.3)
  Seconds(1)
  world:TweenScaleTerrainEffect(Select.PressTerrain, 0, 0, 0, 0, 0)   -- it breathes until the finger goes
  Seconds(1)
  Frames(4)
  Say("The finger's mark is %.1f wide", Find("mark_army(Clone)"):transform():localScale().x)
  world:HideTerrainEffect()
end

local function March()
  local from, to = home - Vec2(10, 0), home + Vec2(30, 0)
  world:MoveArmy(army, { from, to }, 2, NetSystem.GetServerTime(), 20000)
  Seconds(1)
  Say("The army walks with %s", Effects())
  world:ShowArmPreEffect(army, "models/prefabs/army_goal")
  world:ShowArmLineEffect(army, "models/prefabs/army_line", 1, castle, 5, Vec3(0, 1, 0), Vec3(0, 1, 0))
  Seconds(1)
  Say("The army walks with %s", Effects())
  world:HideArmEffect(army, "models/prefabs/army_goal", false)
  world:HideArmEffect(army, "models/prefabs/army_line", true)
  world:MoveCameraToPosImmediate(Vec3(home.x, 0, home.y), 150)
  Seconds(2)
  Say("From afar the army walks with %s", Effects())
end

Client.TaskManager.CreateTask(function()
  while not World.ready do Frames(1) end
  Seconds(2)   -- until the rest of the sample is silent
  world:MoveCameraToPosImmediate(Vec3(home.x, 0, home.y), 40)
  Frames(5)
  local place = Vec3(home.x - 10, 0, home.y)
  world:SpwanArmyByFormat(army, 1, 60, 0, Client.ArmType.HUMEN, place, true, Vec2(1, 0), false)
  world:SpawnCastle(castle, 1, Vec3(home.x, 0, home.y + 15), false, 102, nil, 1, 1, 0)
  Seconds(1)
  ShowSelections()
  PressGround()
  March()
  Client.SDKManager.Instance:QuitGame()
end)
