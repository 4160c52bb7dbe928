-- The world map. The rules enter and leave it, and hear what happens there.
-- `band` is the band of heights in which the camera is.
World = World or { ready = false, events = {}, animals = {}, square = {}, band = 0, kept = {} }

local scenes = Client.GameSceneManager.Instance

-- Keeps who hears of events. Each new one is checked here: an event that the client doesn't have would never come, and
-- only functions hear. That takes a table of their own for them.
local hasEvent = {}
for _, id in pairs(Client.LuaEventKey) do hasEvent[id] = true end
World.answers = World.answers or {}
setmetatable(World.events, { __index = World.answers, __newindex = function(_, id, answer)
  if not hasEvent[id] then error("World.events: there is no event " .. tostring(id), 2) end
  if answer ~= nil and type(answer) ~= "function" then
    error("World.events: a function hears of an event, not a " .. type(answer), 2)
  end
  World.answers[id] = answer
end })

-- Leaves what the player sees: the world, a level of the shooting game, or the maze. The scenes of the first two stay
-- loaded for the next time.
function World.Close()
  if World.way and not World.way.isOver then print("The way to " .. World.way.scene .. " ends for another one") end
  World.way = nil
  UIManager.Curtain(false)
  if World.ready then
    World.ready = false
    if World.shores then World.shores:Destroy() end
    for _, model in pairs(World.kept) do model:Release() end
    World.kept = {}
    Armies.Forget()
    Castles.Forget()
    for _, panel in ipairs { "Main", "Shop" } do UIManager.Close(panel) end
    Client.Game.Instance:UnRegisterModule(Client.ParticleBatchManager.Instance)
  end
  World.ShowSquare(true)
  Shooter.Clear()
  if Maze.board then Maze.Close() end
  Client.CameraManager.Instance:SetCameraVisible(false)
  Client.BigWorldManager.Instance:ExitSceneManager()
end
World.Leave = World.Close   -- scripts that leave a level use this name

-- Lifts the curtain after so many seconds, unless the player goes elsewhere meanwhile.
local function RaiseCurtain(seconds)
  local way = World.way
  Game.After(seconds, function()
    if World.way == way then UIManager.Curtain(false) end
  end)
end
function World.Arrive() RaiseCurtain(0.2) end   -- waits, since the last parts of a place come within some frames

-- Begins the player's way to a place, behind the curtain. That rises even if something never comes.
local function SetOut(scene, isOver)
  local way = { scene = scene, isOver = isOver }
  World.way = way
  UIManager.Curtain(true)
  RaiseCurtain(15)
  return way
end

-- Keeps the curtain down for a place that takes longer, until the answered function is called.
function World.Prepare()
  local way = SetOut(World.way and World.way.scene, true)
  return function() if World.way == way then World.Arrive() end end
end

-- Loads a scene and arrives there. Who turns elsewhere before it is loaded doesn't arrive, and sees nothing of it.
function World.Travel(scene, arrive)
  local way = SetOut(scene, false)
  scenes:LoadAdditionScene(scene, true, function()
    way.isOver = true
    if World.way == way then return arrive() end
    if not World.way or World.way.scene ~= scene then scenes:UnLoadScene(scene) end
  end)
end

function World.Open()
  World.Close()   -- also closes what the way back to the login has left
  Client.ResManager.Instance:LoadPipelineAsset("Pipeline/Standard")
  World.Travel("scenes/world", function()
    Client.BigWorldManager.Instance:ChangeSceneManager(Client.ESceneType.BigWorld)
  end)
end

-- Keeps a model at hand while the player is in the world, so that it shows at once where it is wanted.
function World.Keep(path)
  if not path or World.kept[path] then return end
  World.kept[path] = Client.ResManager.Instance:AsyncLoadAsset(path, function() end)
end

-- Whether the player has left the world. Whoever hears of something may lead him out of it at once.
function World.IsLeft() return not Client.MapManager.InstanceIfAlive() end

-- Called when the client has started the world's modules, and the ground is there.
function World.Ready()
  local battery = Client.GameBattery.Instance
  local savesPower = battery:IsInUserSetLowBatteryMode()   -- a switch of the quality ends power saving
  Client.GameQuality.Instance:SwitchDefaultQuality()   -- at the login there was no pipeline for the quality yet
  if savesPower then battery:EnterUserSetLowBatteryMode() end
  Client.Game.Instance:RegisterModuleAndRun(Client.ParticleBatchManager.Instance)
  World.Explore(string.rep("\xAA", 625))   -- all of the world is explored
  Lands.Open()
  World.ShowSquare(false)
  -- Castles show by the camera's height, which is told here once more.
  Client.CameraManager.Instance:GetCurCameraController():SendNeedUpdateLod()
  if World.IsLeft() then return end
  World.ready, World.wasReady = true, true
  World.shores = Client.ResActor()   -- armies march round them
  World.shores:Start()
  World.shores:LoadRes("models/prefabs/shores")
  Sky.Update(0)   -- new games begin by day
  UIManager.OpenMain()
  for _, model in ipairs { "army_far", "mark_army", "mark_castle" } do World.Keep("models/prefabs/" .. model) end
  for _, known in pairs(Castles.known) do World.Keep(known.model) end
  for _, kind in ipairs(Client.MapConfigManager.Instance:GetMapActor().MapActorInfos) do
    World.Keep("models/prefabs/" .. kind.PrefabName)
  end
  Client.TaskManager.CreateTask(Castles.KeepNames)
  World.Arrive()
  if City.home then City.Settle(City.home) end   -- the player has had a city before
  Armies.Return()
  print("The world is ready")
end

-- Lets a task wait until the world is there, and the rest of the sample is silent. The curtain rises on what the task
-- shows first.
function World.Await()
  while not World.ready do Game.Frames(1) end
  local arrive = World.Prepare()
  Game.Seconds(2)
  arrive()
end

-- Lets a task wait until the player sees what is there.
function World.AwaitCurtain()
  while Client.engine.SceneObject.find("UICanvas(Clone)/Curtain") do Game.Frames(1) end
end

-- Lets a task fly the camera to a place of the map, and to a height above it, in so many seconds.
function World.Fly(place, height, seconds)
  local map, cameras = Client.BigWorldManager.Instance, Client.CameraManager.Instance
  local from, low, begin = map:GetCameraViewPortCenter(), cameras:GetCurCameraHeight(), Client.engine.Time.now()
  from = Client.engine.Vec3(from.x, 0, from.y)
  local way, share = place - from, 0
  while share < 1 do
    Game.Frames(1)
    share = math.min((Client.engine.Time.now() - begin) / seconds, 1)
    local now = share * share * (3 - 2 * share)   -- the flight starts and ends gently
    map:MoveCameraToPosImmediate(from + way * now, low * (height / low) ^ now)
  end
end

-- Shows or hides the square of the start: its camera would draw the world a second time, and its ground stop shots.
function World.ShowSquare(shows)
  for _, name in ipairs { "Camera", "Ground" } do
    local found = Client.engine.SceneObject.find(name)
    -- Objects below others belong to other scenes.
    if found and not found:transform():parent() then World.square[name] = found end
    if not Client.IsNull(World.square[name]) then World.square[name]:setActive(shows) end
  end
end

-- Tells what the player has explored, as the server would: two bits for each block of 8 x 8 fog points, 1 for fog, 2
-- for clear ground, 3 for both. A word for each of the latter follows.
function World.Explore(bytes)
  Client.BigworldFogManager.Instance:RunWithFogBytes(bytes, 0, {})
end

function World.Update(seconds)
  if not World.ready then return end
  World.LeadAnimals(seconds)
  Sky.Update(seconds)
  Armies.GrowUp(seconds)
end

-- Places an object of the map that the rules want there, besides those of the map itself.
function World.Plant(kind, name, place)
  if not World.ready then error("the map isn't there yet: wait until World.ready", 2) end
  local info = Client.MapConfigManager.Instance:GetMapActor():GetMapActorInfo(kind)
  local _, tree = Client.MapTreeManager.Instance:SpwanTree(info.Id, info.PrefabName, info.IsAnimActor, false)
  tree:SetTargetName(name)
  tree:SetPosition(place, false)
  if info.IsAnimActor then tree:SetSpwanPosition(place) end   -- an animal walks about there
  tree:AdjustCurLod()   -- loads the object's model
  return tree
end

-- Calls visit(actor, tile) for all that stands on the loaded blocks now.
function World.EachActor(visit)
  local everywhere = { width = 480, height = 480 }
  for block in pairs(Client.MapManager.Instance:GetAllRenderMaps()) do
    Client.MapConfigManager.Instance:GetMapQuadTree(block, function(tree)
      for _, index in ipairs(tree:GetBodies(everywhere)) do
        local body = tree:GetBodyByIndex(index)
        if body.MTActor then visit(body.MTActor, body.TileId) end
      end
    end)
  end
end

-- Events of fingers, camera and map that the sample doesn't use. Whoever wants to hear of one puts a function here.
for _, event in ipairs { "OnBeginClickUI", "ClickUI", "PressOnWorld", "ClickTerrainBegin",
                         "ClickWorld", "SwitchEmptyTag", "DragingScreen", "MulTouchChange", "OnClickMoreActor",
                         "CameraStopMove", "SCENELODCHANGE", "CamDiveEvent",
                         "CamReachLimitHeight", "CamReachLimitArea", "OnCameraVisibleChange",
                         "FightFail", "TapHeroArmy", "ReleaseSelfLegion", "ShowLongDragLegionTips",
                         "WorldFogBlockChange", "WorldFogBlockClick",
                         "WorldToExpandCity", "ExpandCityFinish", "shrinkCity", "ShrinkCityFinishToWorld",
                         "TerritoryPosValidChange", "TerritoryBlockCalEnd",
                         "EmptyActorSpwans", "EmptyActorDeletes", "EmptyActorSpwan", "EmptyActorDelete",
                         "SpwanAnimActorAi", "DeleteAnimActorAi", "SetCastleUnDelete", "SetCastleShowArm" } do
  local key = Client.LuaEventKey[event]
  World.events[key] = World.events[key] or function() end
end

-- The camera goes along with an army until the player moves the map.
for _, event in ipairs { "StartDragScreen", "StartScaleScreen" } do
  World.events[Client.LuaEventKey[event]] = function() Client.BigWorldManager.Instance:CancelTrackNodeObject() end
end

-- Whoever drags something to the edge of the screen goes on over the map: in three seconds as far as he sees.
local function FitEdgeSpeed()
  local cameras = Client.CameraManager.Instance
  local function East(x) return Client.GameUtility.ConvertScreenToTerrianPos(cameras:GetCurCamera(), Game.Spot(x, 0.5)).x end
  cameras:GetCurCameraController().m_screenEdgeSpeed = (East(1) - East(0)) / 3
end

-- The camera has come to another band of heights. From high up the areas of the world have names.
World.events[Client.LuaEventKey.LODCHANGE] = function(band)
  World.band = band
  FitEdgeSpeed()
  Client.BigWorldManager.Instance:SetMapAreaNameVisible(band >= 8)
  Armies.ChangeHeight()
  Castles.ChangeHeight()
end

-- A tap on free ground ends what was chosen before, unless a plate hangs there.
World.events[Client.LuaEventKey.ClickTerrain] = function(finger)
  City.Deselect()
  Armies.HideMark()
  local army = Armies.Under(finger)
  if army then return World.events[Client.LuaEventKey.ClickArmy](army) end
  Castles.TapName(finger)
end

-- The client wants the server's objects of a place. A camera on its way there waits for them.
local shownSize
World.events[Client.LuaEventKey.UpdateMapInfo] = function(center, size, height, isTopmost, isForMove)
  if World.IsLeft() then return end
  shownSize = size
  Castles.Show(center, size)
  if isForMove then Client.BigWorldManager.Instance:OnRecevieWaitAoiData() end
end
-- While a finger drags the map the client doesn't ask, but castles come with their land.
World.events[Client.LuaEventKey.CameraMoving] = function(center)
  if shownSize and not World.IsLeft() then Castles.Show(center, shownSize) end
end

-- The animals in view, each by its number. Now and then one walks a little, but stays near its place.
local animals = World.animals

local function AnyWay()
  local angle = math.random() * 2 * math.pi
  return Client.engine.Vec3(math.cos(angle), 0, math.sin(angle))
end

World.events[Client.LuaEventKey.SpwanAnimActorAi] = function(id, actor, radius, home)
  if animals[id] then return end   -- an animal that is known only looks different from here
  animals[id] = { actor = actor, radius = radius, home = home, place = home, rest = math.random() * 3 }
  actor:SetPosition(home, false)   -- it may have been hidden amid a walk
  actor:SetDir(AnyWay())
  actor:PlayIdle()
end
World.events[Client.LuaEventKey.DeleteAnimActorAi] = function(id) animals[id] = nil end

local function Walk(animal, seconds)
  animal.place = animal.place + animal.way * seconds
  animal.actor:SetPosition(animal.place, false)
end

function World.LeadAnimals(seconds)
  for _, animal in pairs(animals) do
    animal.rest = animal.rest - seconds
    if animal.way then Walk(animal, seconds) end
    if animal.rest <= 0 and animal.way then
      animal.way, animal.rest = nil, 2 + math.random() * 3
      animal.actor:PlayIdle()
    elseif animal.rest <= 0 then
      local goal = animal.home + AnyWay() * animal.radius
      animal.way, animal.rest = (goal - animal.place) * 0.2, 3   -- goes more than half of the way, in three seconds
      animal.actor:SetDir(animal.way)
      animal.actor:PlayWalk()
    end
  end
end
