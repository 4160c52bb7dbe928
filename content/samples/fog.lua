-- Fog covers the world. The rules lift a square of it, and a scout sees more:
--   ./run --step 0.05 --script content/samples/fog.lua
-- It says among others, in this order:
--   Explored: 0.000 %
--   A finger asks for the fog at
--   Lifted over 120 x 120
--   ###.....o....##.....#########
--   He is called back
--   ###.....o....################
--   The next one should look at 45, 40
local Vec2, Vec2i, Keys = Client.engine.Vec2, Client.engine.Vec2i, Client.LuaEventKey
local fog = Client.BigworldFogManager.Instance
local home = GetPlayerPos()
local Say, Frames, Seconds = Game.Say, Game.Frames, Game.Seconds

World.events[Keys.WorldFogBlockChange] = function(area, lifted)
  Say("  %s over %.0f x %.0f from %.0f, %.0f", lifted and "Lifted" or "Closed", area.width, area.height,
    area.x, area.y)
end
World.events[Keys.WorldFogBlockClick] = function(place, point)
  Say("  A finger asks for the fog at %d, %d", point.x, point.y)
end

-- The fog points around the player's home: # is fog, o the home.
local function Map()
  local center = fog:ConverWorldPosToServerFogPos(home)
  for y = center.y + 6, center.y - 6, -1 do
    local line = {}
    for x = center.x - 8, center.x + 20 do
      local isFog = fog:CheckFogDataAtRenderPos(Vec2i(x, y), true)
      line[#line + 1] = isFog and "#" or x == center.x and y == center.y and "o" or "."
    end
    Say("    %s", table.concat(line))
  end
  Say("  Explored: %.3f %%", fog:GetUnCoverFogProcess() * 100)
end

-- Until a frame draws the soft edge of the fog anew.
local function WaitForMask()
  while true do
    Frames(1)
    for _, line in ipairs(Client.engine.Rendering.record()) do
      if line:find("BlitSoftFogMask") then return Say("  The picture follows: %s", line:match("%S.*")) end
    end
  end
end

Client.TaskManager.CreateTask(function()
  while not World.ready do Frames(1) end
  Seconds(2)   -- until the rest of the sample is silent

  Client.CameraManager.Instance:GetCurCameraController():SetTargetHeight(150, nil, nil)
  Seconds(3)   -- from up there the fog shows as a mask

  Say("Nobody has explored anything")
  World.Explore(string.rep("\x55", 625))
  WaitForMask()
  Map()
  local camera = Client.CameraManager.Instance:GetCurCamera()
  fog:CheckRayOccFog(camera, Vec2(960, 540), true)

  Say("The rules lift a square around the player's home")
  fog:DigFogRect(home, "", 120, false)
  WaitForMask()
  Seconds(2)
  Map()

  Say("A scout rides out to the east, and the fog closes behind him")
  local army, speed, way = 42, 40, 200
  fog:CreateScoutTask(army, { home, home + Vec2(way, 0) }, speed, 30, way / speed * 1000, 0, true)
  Seconds(3)
  Map()
  Seconds(3)
  Say("He is called back")
  fog:DelScoutTask(army)
  Map()

  local far = fog:FindNearFogPos(fog:ConverWorldPosToServerFogPos(home), {})
  Say("The next one should look at %d, %d", far.x, far.y)
  Client.SDKManager.Instance:QuitGame()
end)
