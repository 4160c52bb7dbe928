-- Two armies march, and fight when they meet. Archers and catapults shoot, airships burn with a beam, and the
-- militia fires shots that trail:
--   ./run --step 0.05 --script content/samples/soldiers.lua
-- It says among others, in this order:
--   The armies march
--   40 walk, 0 aim, 0 shoot, 0 have fallen
--   They fight
--   0 walk
--   One army is left
--   0 walk, 0 aim, 0 shoot, 24 have fallen, 0 effects fly
local Vec2, Vec3 = Client.engine.Vec2, Client.engine.Vec3
local Clip, Stage = Client.AnimType, Client.GameDefine.ArmRState
local Say, Frames, Seconds = Game.Say, Game.Frames, Game.Seconds
local world, home = Client.BigWorldManager.Instance, GetPlayerPos() + Vec2(-12, 12)   -- the meadow beside the trees

local armies, men = { 42, 43 }, 200
local groups = { 4, 6 }   -- the same formations, in blue and in red

local function Tell()
  local does = { [Stage.WALK] = 0, [Stage.IN_FIGHT] = 0, shoots = 0 }
  local soldiers, fly, prints = 0, 0, 0
  for _, uid in ipairs(armies) do
    local view = Client.ArmManager.Instance:GetRArmy(uid)
    for _, soldier in ipairs(Armies.Soldiers(uid)) do
      local what = soldier:GetCurrRoleAnim() == Clip.Attack and "shoots" or view._curRState
      does[what], soldiers = (does[what] or 0) + 1, soldiers + 1
    end
  end
  local root = Client.EffectMngr.Instance:GetRoot()
  for i = 0, root:childCount() - 1 do   -- models that wait for their next use are far outside
    if root:child(i):position().x > 0 then fly = fly + 1 end
  end
  for _, line in ipairs(Client.engine.Rendering.record()) do
    prints = tonumber(line:match(" x (%d+).*track_human")) or prints
  end
  Say("  %d walk, %d aim, %d shoot, %d have fallen, %d effects fly, %d footprints", does[Stage.WALK],
      does[Stage.IN_FIGHT], does.shoots, 40 - soldiers, fly, prints)
end

Client.TaskManager.CreateTask(function()
  World.Await()
  Client.GameQuality.Instance:SetTrackAvailable(true)
  Client.TrackManager.Instance:Start()
  world:MoveCameraToPosImmediate(Vec3(home.x, 0, home.y), 40)
  Frames(5)
  for i, uid in ipairs(armies) do
    local side = Vec2(i == 1 and -1 or 1, 0)
    local place = home + side * 9
    world:SpwanArmyByFormat(uid, groups[i], men, 0, Client.ArmType.HUMEN, Vec3(place.x, 0, place.y), i == 1,
                            side * -1, false)
  end
  Seconds(2)

  Say("The armies march")
  Armies.speed = 2
  local first, second = table.unpack(armies)
  Armies.Attack(first, second, true)
  Armies.March(second, home + Vec2(4, 0))
  for _ = 1, 5 do
    Seconds(1)
    Tell()
  end

  Say("They fight")
  for round = 1, 10 do
    Seconds(1)
    world:UpdateArmyBlood(first, 5 * round)
    world:UpdateArmyBlood(second, 20 * round)
    Tell()
  end

  Say("One army is left")
  Armies.Remove(second)
  for _ = 1, 5 do
    Seconds(1)
    Tell()
  end
  Client.SDKManager.Instance:QuitGame()
end)
