-- The world's shadow: what stands still is drawn once, what moves in every frame if the rules want it:
--   ./run --step 0.02 --script content/samples/shadows.lua
-- It says among others, in this order:
--   A tower and a rider are new: watchtower, rider | watchtower, rider | nothing
--   The camera has moved: watchtower, rider | watchtower, rider | nothing
--   Moving things get shadows, too: watchtower, then the old map, then rider
--   the old map, then rider | the old map, then rider
--   An arena opens: watchtower, rider | watchtower, rider
--   The world is back: watchtower, then the old map, then rider
local Frames = Game.Frames

-- What the last frame has drawn into the shadow map for this camera.
local function Drawn(forCamera)
  local camera
  local casters = {}
  for _, line in ipairs(Client.engine.Rendering.record()) do
    camera = line:match("^%S.*") or camera
    if camera == forCamera then
      casters[#casters + 1] = line:match("draw ShadowCaster: (.*)") or
                              line:match("draw the whole target with Shadow/CopyDepth") and "the old map"
    end
  end
  return #casters > 0 and table.concat(casters, ", then "):gsub("%(Clone%)", "") or "nothing"
end

-- Tells what is drawn in each of the next frames.
local function Tell(what, camera)
  local frames = {}
  for i = 1, 4 do
    Frames(1)
    frames[i] = Drawn(camera or "ShadowProxyCamera")
  end
  print(what .. ": " .. table.concat(frames, " | "))
  UIManager.TellNews(what)
  Game.Seconds(1)
end

Client.TaskManager.CreateTask(function()
  World.Await()
  local shadows, quality = Client.ShadowMananger.Instance, Client.GameQuality.Instance
  local cameras, home = Client.CameraManager.Instance, GetPlayerPos()
  local at = Client.engine.Vec3(home.x, 0, home.y)
  local tower = Game.Show("models/prefabs/watchtower", at)
  local rider = Game.Show("models/prefabs/rider", at + Client.engine.Vec3(3, 0, 0))

  quality:ConfigDynamicShadowPass(false)
  Tell("A tower and a rider are new")
  cameras:MoveBigWorldCamera(at + Client.engine.Vec3(1, 0, 0), true)
  Tell("The camera has moved")
  quality:ConfigDynamicShadowPass(true)
  shadows:SwitchFocusMode(true)
  Tell("Moving things get shadows, too")
  cameras:MoveBigWorldCamera(at, true)
  Tell("The camera has moved")

  -- A scene with a pipeline of its own, whose simpler shadow needs no second camera
  local scenes, there = Client.GameSceneManager.Instance, false
  scenes:LoadAdditionScene("scenes/arena", true, function() there = true end)
  while not there do Frames(1) end
  Tell("An arena opens", "Arena Camera")
  scenes:UnLoadAdditionScene("scenes/arena")
  Tell("The world is back")

  Client.BigWorldManager.Instance:MoveCameraToPosImmediate(at + Client.engine.Vec3(1.5, 0, 1), 25)
  Game.Seconds(2)
  tower:Destroy()
  rider:Destroy()
  Client.SDKManager.Instance:QuitGame()
end)
