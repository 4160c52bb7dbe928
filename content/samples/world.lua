-- Fingers and the rules move over the world map, between marks, marches and endless land:
--   ./run --step 0.05 --script content/samples/world.lua
-- It says among others, in this order:
--   A finger meets the ground
--   A finger meets fog
--   A finger meets a block of the endless land
--   A finger meets a mark
--   The mark goes with the finger
--   The line shows 40 % of the march
--   The line shows 80 % of the march
--   The server is asked for 900, 900
--   The camera has come to 900, 900
--   The lake makes the way longer
--   A picture of 640 x 360 shows another place
--   The second visit begins
--   A finger meets the ground
local Vec2, Vec3, Input, Keys = Client.engine.Vec2, Client.engine.Vec3, Client.engine.Input, Client.LuaEventKey
local Say, Frames = Game.Say, Game.Frames
local world, home = Client.BigWorldManager.Instance, GetPlayerPos()
local middle = Game.Spot(0.5, 0.5)

local names = { "nothing", "the ground", "a mark", "fog", "an actor", "a block of the endless land" }
local function Meet()
  local camera = world:GetCurMainCamera()
  local target = Client.BigWorldInputManager.Instance:OnRayToWorld(camera, middle, {}, true, false)
  Say("A finger meets %s", names[target])
end

local function Drag(way)
  local finger = Input.press(middle)
  Frames(2)
  for step = 1, 10 do
    Input.move(finger, middle + way * (step / 10))
    Frames(1)
  end
  Input.lift(finger)
  Frames(2)
end

-- The rules have nothing of a far place, and ask the server. It answers after a second.
local function Fly(x, z)
  World.events[Keys.UpdateMapInfo] = function(center, size, height, isTopmost, isForMove)
    if not isForMove then return end
    Say("The server is asked for %.0f, %.0f", center.x, center.y)
    Game.After(1, function() world:OnRecevieWaitAoiData() end)
  end
  local there = false
  world:MoveCameraToServerPos(Vec2(x, z), function() there = true end, nil, true)
  while not there do Frames(1) end
  local center = world:GetCameraViewPortCenter()
  Say("The camera has come to %.0f, %.0f", center.x, center.y)
end

-- The player's own army marches for five seconds.
local function March()
  local Kind, Arrow = Client.MarchLineType, Client.LineArrowType
  world:DrawPath(1, { home - Vec2(4, 0), home + Vec2(4, 0) }, 0, Kind.SelfMarchLine, Arrow.GreenArrow, 1, 1.6, false, 0)
  for _ = 1, 2 do
    Frames(40)
    local line = Client.engine.SceneObject.find("LinePaths/linepath(Clone)/line")
    local progress = line:component("MeshRenderer"):blockNumber("_Progress")
    Say("The line shows %.0f %% of the march", progress * 100)
  end
  world:ClearPath(1, Kind.SelfMarchLine)
end

local function Visit()
  while not World.ready do Frames(1) end
  world:MoveCameraToPosImmediate(Vec3(home.x, 0, home.y), 20)
  Frames(2)
  Meet()
end

Client.TaskManager.CreateTask(function()
  Visit()
  World.Explore(string.rep("\x55", 625))   -- marks nothing as explored
  Frames(20)
  Meet()
  local here = Vec3(home.x, 0, home.y)
  world:SpawnEndlessBlock(1, 1, here, true)
  Frames(20)
  Meet()
  local mark = world:SpawnMark(1, 1, home, 0, true)
  Frames(20)
  Meet()
  Drag(Game.Spot(0.3, 0))
  if mark:GetCurPosition().x > home.x + 1 then Say("The mark goes with the finger") end
  world:DelMark(1)
  world:DelEndlessBlock(1)
  World.Explore(string.rep("\xAA", 625))

  March()
  Fly(900, 900)

  local from, to = Vec2(60, 330), Vec2(220, 330)
  if world:GetNavigationDistance(from, to) > 180 then Say("The lake makes the way longer") end
  for _, corner in ipairs(world:GetNavigationPath(from, to)) do Say("  %.0f, %.0f", corner.x, corner.y) end

  local picture = world:PreviewWorldMap(Vec3(735, 90, 650), Client.engine.Vec2i(640, 360))
  if picture then Say("A picture of 640 x 360 shows another place") end
  UIManager.Open("Shop", function(parts)   -- the shop has a picture behind it
    parts[1].text = "Another place"
    local shop = UIManager.Root("Shop"):transform()
    shop:find("table"):object():setActive(false)
    shop:find("blur"):object():component("RawImage").texture = picture
  end)
  Game.Seconds(2)
  UIManager.Close("Shop")
  world:CancelPreviewWorldMap()

  World.Close()
  Frames(10)
  Say("The second visit begins")
  world:ChangeSceneManager(Client.ESceneType.BigWorld)
  Visit()
  Client.SDKManager.Instance:QuitGame()
end)
