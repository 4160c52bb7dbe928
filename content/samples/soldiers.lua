-- Two armies march, and fight when they meet. Archers and catapults shoot, airships burn with a beam, and the
-- militia fires shots that trail, though it has learnt neither to walk nor to die:
--   ./run --step 0.05 --script content/samples/soldiers.lua
-- It says among others, in this order:
--   The armies march
--   40 walk, 0 aim, 0 shoot, 0 have fallen
--   They fight
--   0 walk
--   One army is left
--   27 have fallen, 0 effects fly
local Vec3, Stage = Client.engine.Vec3, Client.GameDefine.ArmRState
local Type, Clip = Client.SoldierType, Client.AnimType
local Say, Frames, Seconds = Game.Say, Game.Frames, Game.Seconds
local tracks, effects = Client.TrackManager.Instance, Client.EffectMngr.Instance
local frame = 0.05   -- seconds

-- The client has no armies yet, so the rules lead the soldiers, and answer what these ask about them.
local armies = {}
Client.Replace(Client.FightManager, "GetEnemyIsArm", function() return true end)
Client.Replace(Client.ArmManager, "GetRArmy", function(_, uid) return armies[uid].view end)

local function Muster(uid, place, way)
  local view, group = Client.RArm(), Client.RArmGroup()
  view:GetArmGroup()[1] = group
  local army = { view = view, soldiers = group:GetSoldier(), place = place, way = way }
  for role, kind in ipairs { Type.Infantry, Type.Armor, Type.Aircraft, Type.BigBattleInfantry } do
    for file = 1, 5 do
      local _, soldier = Client.SoldierManager.Instance:SpwanSoldier(role, kind, uid, uid == 1, true)
      soldier.Type, soldier.initScale = kind, 1
      soldier.CurTrackType = tracks:GetTrackTypeBySoldierType(kind)
      soldier.TrackSpwanDelay = tracks:GetSpwanTrackDelay(kind)
      soldier:UpdatePositionHeight(kind == Type.Aircraft and 2 or 0)
      soldier:SetOffectPos(Vec3(file - 3, 0, 0) - way * role)
      soldier:InitDir(way)
      table.insert(army.soldiers, soldier)
    end
  end
  armies[uid] = army
end

local function EachSoldier(act)
  for uid, army in ipairs(armies) do
    for _, soldier in ipairs(army.soldiers) do act(soldier, army, 3 - uid) end
  end
end

-- One frame. Soldiers look for their enemy now and then.
local function Lead(marches, looks)
  for _, army in ipairs(armies) do
    if marches then army.place = army.place + army.way * frame end
    army.view.transAgent.position = army.place
  end
  EachSoldier(function(soldier, army)
    soldier:Tick(frame)
    soldier:SetRootPos(army.place)
    if marches then soldier:UpdateTrack(frame) end
    if looks then soldier:FightLogicTick() end
    soldier:Update()
  end)
  tracks:Tick(frame)
  tracks:Update()
  Frames(1)
end

local fallen = 0
local function Fall(army, count)
  for _ = 1, math.min(count, #army.soldiers) do
    table.remove(army.soldiers, 1):PlayDeathFadeOut(0.5)
    fallen = fallen + 1
  end
end

local function Tell(stage)
  local does, fly, prints = { [Stage.WALK] = 0, [Stage.IN_FIGHT] = 0, shoots = 0 }, 0, 0
  EachSoldier(function(soldier)
    local what = soldier:GetCurrRoleAnim() == Clip.Attack and "shoots" or stage
    does[what] = (does[what] or 0) + 1
  end)
  local root = effects:GetRoot()
  for i = 0, root:childCount() - 1 do   -- models that wait for their next use are far outside
    if root:child(i):position().x > 0 then fly = fly + 1 end
  end
  for _, line in ipairs(Client.engine.Rendering.record()) do
    prints = tonumber(line:match(" x (%d+).*track_human")) or prints
  end
  Say("  %d walk, %d aim, %d shoot, %d have fallen, %d effects fly, %d footprints", does[Stage.WALK],
    does[Stage.IN_FIGHT], does.shoots, fallen, fly, prints)
end

-- One second.
local function Play(stage)
  for i = 1, 20 do Lead(stage == Stage.WALK, stage == Stage.IN_FIGHT and i % 5 == 0) end
  Tell(stage)
end

Client.TaskManager.CreateTask(function()
  while not World.ready do Frames(1) end
  Seconds(2)   -- until the rest of the sample is silent
  Client.GameQuality.Instance:SetTrackAvailable(true)
  tracks:Start()
  local home = GetPlayerPos()
  Muster(1, Vec3(home.x, 0, home.y - 6), Vec3(0, 0, 1))
  Muster(2, Vec3(home.x, 0, home.y + 6), Vec3(0, 0, -1))

  Say("The armies march")
  EachSoldier(function(soldier)
    soldier:SetSoldierStage(Stage.WALK)
    soldier:PlayWalk()
  end)
  for _ = 1, 4 do Play(Stage.WALK) end

  Say("They fight")
  EachSoldier(function(soldier, _, enemy)
    soldier:SetSoldierStage(Stage.IN_FIGHT)
    soldier:SetToAttack(enemy, 0)
    soldier:PlayAttack()
  end)
  while #armies[2].soldiers > 0 do
    Play(Stage.IN_FIGHT)
    Fall(armies[1], 1)
    Fall(armies[2], 3)
  end

  Say("One army is left")
  EachSoldier(function(soldier)
    soldier:SetToEndAttack()
    soldier:PlayIdle()
  end)
  for _ = 1, 5 do Play(Stage.IDLE) end
  Client.SDKManager.Instance:QuitGame()
end)
