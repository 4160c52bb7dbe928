-- Fingers drag, fling and pinch the world map, and the camera dives:
--   ./run --step 0.02 --script content/samples/camera.lua
-- It says among others, in this order:
--   An oak shows the model oak_LOD2
--   Band 8
--   The dive to 60 begins
--   An oak shows the model oak_LOD1
--   It gets message 11
local Vec2, Input, Keys = Client.engine.Vec2, Client.engine.Input, Client.LuaEventKey
local function Cameras() return Client.CameraManager.Instance end
local Say, Frames = Game.Say, Game.Frames

local function Look()
  local camera, view = Cameras():GetCurCamera(), Cameras():GetCurViewPort()
  return string.format("height %5.1f, field of view %4.1f, tilt %.0f, sees %5.1f x %5.1f around %.0f, %.0f",
    Cameras():GetCurCameraHeight(), camera.fieldOfView, camera:transform():eulerAngles().x,
    view.Size.x, view.Size.y, view.Center.x, view.Center.y)
end

World.events[Keys.LODCHANGE] = function(band) Say("  Band %d: %s", band, Look()) end

-- What the server should tell about. It is asked again and again while the view changes.
local asked
World.events[Keys.UpdateMapInfo] = function(center, size)
  local area = string.format("%.0f x %.0f around %.0f, %.0f", size.x, size.y, center.x, center.y)
  if area ~= asked then Say("  The server is asked for %s", area) end
  asked = area
end

World.events[Keys.CamDiveEvent] = function(height, begins)
  Say(begins and "  The dive to %.0f begins" or "  The dive ends at %.0f", height)
end

-- Moves fingers in even steps, from and to a place each.
local function Swipe(frames, ways)
  local fingers = {}
  for i, way in ipairs(ways) do fingers[i] = Input.press(way.from) end
  Frames(2)
  for step = 1, frames do
    for i, way in ipairs(ways) do
      Input.move(fingers[i], way.from + (way.to - way.from) * (step / frames))
    end
    Frames(1)
  end
  return fingers
end
local function Lift(fingers)
  for _, finger in ipairs(fingers) do Input.lift(finger) end
  Frames(1)
end

local left, middle, right = Game.Spot(0.24, 0.5), Game.Spot(0.5, 0.5), Game.Spot(0.76, 0.5)
local nearLeft, nearRight = Game.Spot(0.474, 0.5), Game.Spot(0.526, 0.5)

-- The ground under a point of the screen.
local function Ground(point)
  local place = Client.GameUtility.ConvertScreenToTerrianPos(Cameras():GetCurCamera(), point)
  return string.format("%.1f, %.1f", place.x, place.z)
end

local function GlideTo(height)
  local there = false
  Client.BigWorldManager.Instance:MoveCameraToHeight(height, function() there = true end, nil)
  while not there do Frames(1) end
end

local function Fingers()
  Say("The camera rises from the player's city")
  GlideTo(25)
  Frames(50)
  Say("  %s", Look())

  local from, to = middle, Game.Spot(0.71, 0.31)
  Say("A finger takes the ground at %s and drags it", Ground(from))
  local finger = Swipe(20, { { from = from, to = to } })
  Frames(10)
  Say("  Now %s is under it", Ground(to))
  Lift(finger)
  Frames(20)

  Say("It flings the map, which glides on")
  Lift(Swipe(10, { { from = right, to = left } }))
  Say("  %s", Look())
  Frames(150)
  Say("  %s", Look())

  Say("Two fingers pinch, again and again, and the camera climbs")
  while Cameras():GetCurCameraHeight() < 190 do
    Lift(Swipe(20, { { from = left, to = nearLeft }, { from = right, to = nearRight } }))
    Frames(5)
  end
  Frames(150)
end

local function Dive()
  Say("The camera dives")
  GlideTo(20)
  Frames(50)
  Say("  %s", Look())
end

-- A render actor shows what its logic actor does, from the moment on when its model is there.
local function Actors()
  Say("A house is told things before it has a model")
  local function Hear(method, text)
    Client.Replace(Client.RActor, method, function(self, value) Say(text, value) end)
  end
  Hear("ProcessStateChange", "  It is in state %d")
  Hear("OnReceiveMsg", "  It gets message %d")
  Client.Replace(Client.RActor, "WorldTransformPositionChange", function(self, place)
    Say("  It moves to %.0f, %.0f", place.x, place.z)
  end)
  local logic = Client.LActor(7)
  local house = Client.RActor(7, logic)
  logic:ChangeState(1)
  logic:ChangeState(2)
  logic:SendMessage(10, { n = 0 })
  logic:SendMessage(11, { n = 0 })

  local model = Client.ResActor()
  model:LoadRes("models/prefabs/house_a")
  while not model.isValid do Frames(1) end
  Say("  Its model is there")
  house.Target = model.Root
  house:Tick(0)
  logic:SendMessage(12, { n = 0 })
  logic:SetCurPosition(Client.engine.Vec3(480, 0, 484), false)
  for _, method in ipairs { "ProcessStateChange", "OnReceiveMsg", "WorldTransformPositionChange" } do
    Client.Replace(Client.RActor, method, nil)
  end
  house:Destroy()
  model:Destroy()
end

Client.TaskManager.CreateTask(function()
  while not World.ready do Frames(1) end
  local home = GetPlayerPos()
  local oak = World.Plant("Oak", "My oak", Client.engine.Vec3(home.x + 2, 0, home.y + 1))
  oak:SetResLoadedHandler(function()
    local model = Client.engine.SceneObject.find("My oak"):transform():child(0):object()
    Say("  An oak shows the model %s", model:name():match("[^(]+"))
  end)
  coroutine.yield(Client.TaskManager.WaitOneSecond)   -- waits until the rest of the sample is silent
  coroutine.yield(Client.TaskManager.WaitOneSecond)
  Fingers()
  Dive()
  Actors()
  Client.SDKManager.Instance:QuitGame()
end)
