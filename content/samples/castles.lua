-- The player's city closes while the camera rises, and opens again. A tower is carried over free and taken ground,
-- and troops are dragged out of the city onto it. A worker walks round a house, and a character of the tutorial
-- comes by. Two fingers pinch in a battle of cards, coins fly to the player's purse, a wheel finds its prize, and a
-- hero is recruited:
--   ./run --step 0.02 --script content/samples/castles.lua
-- It says among others, in this order:
--   From 10 units high the city shows 3 of 3 buildings
--   The city closes
--   It is closed
--   From 100 units high the city shows 1 of 3 buildings
--   The city opens
--   It is open
--   The city's plate is at 960, 540
--   The tower is carried 2 to the right
--   It may stand here: false
--   It may stand here: true
--   Castle 2 is marked: true
--   Castle 1001 sends troops to castle 2
--   They have marched 5 units
--   A worker goes round the house
--   .*#####*...
--   ..*****....
--   The guide stands 5 away from the city
--   A finger meets Knight
--   A pinch takes the camera from 8.0 to 5.9
--   The first coin arrives
--   All coins have arrived
--   The wheel stops on prize 2
--   A hero has come
local Vec2, Vec3, Input, Keys = Client.engine.Vec2, Client.engine.Vec3, Client.engine.Input, Client.LuaEventKey
local Find, Say, Frames = Client.engine.SceneObject.find, Game.Say, Game.Frames
local world = Client.BigWorldManager.Instance
local place = Vec3(2400, 0, 2400)   -- of the city

local function Open(scene)
  local there = false
  Client.GameSceneManager.Instance:LoadAdditionScene(scene, true, function() there = true end)
  while not there do Frames(1) end
  Frames(2)
end

-- Waits for what an action tells at its end.
local function Await(action)
  local over = false
  action(function() over = true end)
  while not over do Frames(1) end
end

local home = Vec3(GetPlayerPos().x, 0, GetPlayerPos().y)
local city, tower = 1001, 2

-- Tells of an event instead of the rules' own answer.
local function Hear(event, tell) World.events[Keys[event]] = tell end

local function Climb(height)
  Await(function(over) world:MoveCameraToHeight(height, over, over) end)
  Frames(5)
  local shown = 0
  for _, building in pairs(City.layout:GetBuildingData()) do
    if building.isShowing then shown = shown + 1 end
  end
  Say("From %d units high the city shows %d of 3 buildings", height, shown)
end

local function Heights()
  Hear("WorldToExpandCity", function() Say("The city opens") end)
  Hear("ExpandCityFinish", function() Say("It is open") end)
  Hear("shrinkCity", function() Say("The city closes") end)
  Hear("ShrinkCityFinishToWorld", function() Say("It is closed") end)
  local layout, size, house = City.Found(home), Client.engine.Vec2i(2, 2), 10
  layout:SpawnMainBuilding(55, 1, 1, 1, Client.engine.Vec2i(4, 4), 25 * 55 + 25, true, true, false)
  layout:SpawnBuilding(2, 1, 2, size, 26 * 55 + 21, house, false, true, false)
  layout:SpawnBuilding(3, 1, 2, size, 26 * 55 + 30, house, false, true, false)
  layout:UpdateExpandCity()
  for _, height in ipairs { 10, 100, 10, 100 } do Climb(height) end
end

local function OnScreen(place) return world:ConvertWorldPosToScreenPos(place) end

local function Plate()
  local hud, follows = Game.Show("UIV2/UIPanel/Hud", Vec3(0, 0, 0)), Client.UpdateHUDScreenPosGroup
  local plate, group = hud.Root:find("plate"), world:GetHUDFollow()
  group:SetUidAndType(city, follows.HudType.castle)
  group:AddTrackPos(follows.PosType.anchPos, { plate }, Vec3(0, 0, 0))
  world:RegisterHUDFollow(group)
  group:SetHUDVisible(true)
  Frames(2)
  Say("The city's plate is at %.0f, %.0f", plate:localPosition().x, plate:localPosition().y)
  group:Clear()
  world:UnRegisterHUDFollow(group.Index)
  hud:Destroy()
end

-- It needs 12 units around it, and the city as many.
local function Carry()
  local from = home - Vec3(16, 0, 0)
  local castle = Castles.Build(tower, 102, from, false, "models/prefabs/watchtower")
  Hear("CASTLEOVERLARP", function(_, isFree) Say("It may stand here: %s", isFree) end)
  world:ShowCastleCollider(true)
  Frames(20)
  castle:PlaceCastle()
  castle:SetMainBuildingCollider(true)
  Frames(5)
  Game.Drag(OnScreen(from), OnScreen(from + Vec3(2, 0, 0)))
  Say("The tower is carried %.0f to the right", castle:GetCurPosition().x - from.x)
  Game.Drag(OnScreen(castle:GetCurPosition()), OnScreen(home - Vec3(5, 0, 0)))
  Game.Drag(OnScreen(castle:GetCurPosition()), OnScreen(from))
  castle.bPlacing = false
  world:ShowCastleCollider(false)
  Frames(5)
end

local function Troops()
  Hear("CastleSelect", function(uid, isMarked) Say("Castle %d is marked: %s", uid, isMarked) end)
  local send = World.events[Keys.ReleaseOnCastle]
  Hear("ReleaseOnCastle", function(from, to)
    Say("Castle %d sends troops to castle %d", from, to)
    send(from, to)
  end)
  local finger, goal = Input.press(OnScreen(home)), OnScreen(world:GetCastleWoldPos(tower))
  Game.Seconds(1)   -- until the rules find it long
  Input.move(finger, goal)
  Frames(5)
  Input.lift(finger)
  Frames(2)
  local army = Armies.lastFromCastle
  local before = world:GetArmyPos(army)
  Game.Seconds(1)
  Say("They have marched %.0f units", before.x - world:GetArmyPos(army).x)
  Armies.Remove(army)
  world:DeleteCastle(tower)
end

local function Cell(column, row) return row * 55 + column end   -- of the city's grid

-- A house stands in his way.
local function Worker()
  local playersCity, house, uid = 101, 10, 1
  local root = Client.GameUtility.CreatePrimitiveLocalObj("city", nil):transform()
  root:setPosition(place)
  local city = Client.CityBuildingBuilder(2001, playersCity, root, true)
  city:SpawnBuilding(9, 1, 2, Client.engine.Vec2i(6, 6), Cell(20, 20), house, false, true, false)
  local people = Client.CityWorkerManager(2001, root, true, city:GetBuildingData())
  people:InitPathsData(55)
  people:OnBuildingChange()
  people:SpawnCityRole(uid, 1, "", Cell(19, 22), 1, 4, Vec3(0.05, 0.05, 0.05), 0, Vec2(0, 0), 0)
  people:SetWorkerActive(uid, true)
  people:PlayWalk(uid)

  local been, over = {}, false
  people:workerMoveAction(uid, Cell(27, 22), function() over = true end, Vec3(0, 0, 0), -1)
  while not over do
    been[people:GetRoleCurIndex(uid)] = true
    Frames(1)
  end
  people:PlayIdle(uid)
  Say("A worker goes round the house")
  for row = 27, 18, -1 do
    local line = {}
    for column = 18, 28 do
      local isHouse = column >= 20 and column < 25 and row >= 20 and row < 25
      table.insert(line, been[Cell(column, row)] and "*" or isHouse and "#" or ".")
    end
    Say("  %s", table.concat(line))
  end
  people:DeleteCityRole(uid)
end

local function Guide()
  local uid, role, run, strike = 1, 2, 1, 2
  world:SpwanGuideRole(uid, role, place + Vec3(20, 0, 0), 90, 1)
  world:PlayGuideRoleAnim(uid, run)
  Await(function(over)
    world:GuideRoleMove(uid, { place + Vec3(20, 0, 0), place + Vec3(5, 0, 0) }, 5, over)
  end)
  world:PlayGuideRoleAnim(uid, strike)
  local way = Client.GuideRoleManager.Instance:GetGuideRolePosById(uid) - place
  Say("The guide stands %.0f away from the city", way.x)
  world:DeleteGuideRole(uid)
end

-- Two fingers go apart.
local function Pinch(steps)
  local left, right = Input.press(Vec2(900, 540)), Input.press(Vec2(1020, 540))
  for step = 1, steps do
    Frames(1)
    Input.move(left, Vec2(900 - 5 * step, 540))
    Input.move(right, Vec2(1020 + 5 * step, 540))
  end
  Input.lift(left)
  Input.lift(right)
  Frames(2)
end

local function Cards()
  World.events[Keys.CardBeginTouch] = function(place, object)
    Say("A finger meets %s", object and object:name() or "nothing")
  end
  World.events[Keys.CardDragingTouch] = function() end
  World.events[Keys.CardReleaseTouch] = function() end

  World.Close()
  Open("scenes/cards")
  world:ChangeSceneManager(Client.ESceneType.CardGame)
  world:SetCardCamParam(Vec3(0, 0, 0), Vec3(0, 8, -8), 5, 10, 1)
  local finger = Input.press(Vec2(960, 540))
  Frames(2)
  Input.lift(finger)
  Frames(2)
  local before = world:GetCurCamerHeight()
  Pinch(100)
  Say("A pinch takes the camera from %.1f to %.1f", before, world:GetCurCamerHeight())
  world:ExitSceneManager()
end

local function Coins()
  local fly, sound = Find("Rewards/Fly"):component("CoinFlyEffect"), "audio/btn_click"
  local from, purse = Vec3(960, 540, 0), Vec3(1800, 1000, 0)
  local coin = Find("Rewards"):transform():find("Coin"):object()   -- hidden, to be copied
  Await(function(over)
    fly:Play(coin, "models/textures/coin", "", "", sound, from, purse, 10, true, false,
      function(phase)
        if phase == 0 then Say("The first coin arrives") else over() end
      end, Vec2(60, 60))
  end)
  Say("All coins have arrived")
end

local function Wheel()
  local wheel = Find("Rewards/Wheel")
  Await(function(over) wheel:component("LuckyWheelTween"):StartRotate(90, over) end)
  local angle = wheel:transform():eulerAngles().z
  Say("The wheel stops on prize %d", math.floor(angle / 45 + 0.5))
end

local function Recruit()
  local recruit = Find("Recruit"):component("RecruitTween")
  recruit:ResetPosition()
  recruit:SetCameraVisible(true)
  Await(function(over) recruit:PlayGetRewardTween(5, over) end)
  Await(function(over) recruit:ShowEffectByIndex(0, 5, over) end)
  Say("A hero has come")
  recruit:SetCameraVisible(false)
end

Client.TaskManager.CreateTask(function()
  while not World.ready do Frames(1) end
  Heights()
  Plate()
  Carry()
  Troops()
  Worker()
  Guide()
  Cards()
  Open("scenes/rewards")
  Coins()
  Wheel()
  Recruit()
  Client.SDKManager.Instance:QuitGame()
end)
