-- Two alliances share a world under fog. The rules lift a square of it, a scout rides out, land changes
-- hands, the player drags a castle across a border, night falls, and it rains:
--   ./run --step 0.05 --script content/samples/fog.lua
-- It says among others, in this order:
--   Nobody has explored anything
--   Explored: 0.000 %
--   A finger asks for the fog at 40, 40
--   Drawn: Create FogMap
--   There is our land
--   #.....OOOOO..oo############
--   A scout has ridden to the east, and sees theirs
--   #.....OOOOO..oo###TTTT#####
--   Closed: 96 x 96
--   A new block links ours
--   #.....OOOOOOOOO############
--   turns to 1.0, 0.8, 0.2
--   The castle may stand at 400
--   Drawn: draw preview line
--   The castle may not stand at 660
--   2 of our blocks are cut off
--   #..........oooo############
--   By day the sun has a strength of 1.2
--   By night it has 0.4
--   drops
local Vec2, Vec3, Color, Keys = Client.engine.Vec2, Client.engine.Vec3, Client.engine.Color, Client.LuaEventKey
local fog, land = Client.BigworldFogManager.Instance, Client.TerritoryManager.Instance
local cameras = Client.CameraManager.Instance
local home, cell = GetPlayerPos(), GlobalConfig.GetTerritorySize()
local ours, theirs = 7, 9           -- two alliances; the player is in the first
local red, blue, gold = 0, 1, 2     -- places in the list of colours
local castle                        -- x of the castle that is dragged
local Say, Frames, Seconds = Game.Say, Game.Frames, Game.Seconds

World.events[Keys.WorldFogBlockChange] = function(area, lifted)
  Say("  %s: %.0f x %.0f", lifted and "Lifted" or "Closed", area.width, area.height)
end
World.events[Keys.WorldFogBlockClick] = function(place, point)
  Say("  A finger asks for the fog at %d, %d", point.x, point.y)
end
local cutOff
World.events[Keys.TerritoryBlockCalEnd] = function(count)
  if count ~= cutOff then Say("  %d of our blocks are cut off", count) end
  cutOff = count
end
World.events[Keys.TerritoryPosValidChange] = function(valid)
  land.tempBlockCanBuild = valid   -- the square shows by its colour whether the castle may stand there
  Say("  The castle %s at %d", valid and "may stand" or "may not stand", castle)
end

-- The land around the player's home: # under fog, O ours, T theirs, small where it reaches no starter block.
local function Map(what)
  Say(what)
  for z = 28, 20, -1 do
    local row = {}
    for x = 16, 42 do
      local place = Vec2(x + 0.5, z + 0.5) * cell
      local owner = land:GetBlockUnionUid(place.x, place.y)
      local letter = owner == ours and "o" or owner == theirs and "t" or "."
      if land:GetActiveBlockUnionUid(place.x, place.y) ~= 0 then letter = letter:upper() end
      row[#row + 1] = fog:CheckOccFogAtWorldPos(place) and "#" or letter
    end
    Say("    %s", table.concat(row))
  end
  Say("  Explored: %.3f %%", fog:GetUnCoverFogProcess() * 100)
end

-- Waits until a frame draws something with this name.
local function WaitFor(what)
  while true do
    Frames(1)
    for _, line in ipairs(Client.engine.Rendering.record()) do
      if line:find(what) then return print("  Drawn: " .. line:match("%S.*")) end
    end
  end
end

-- A block as the server tells of it. One without a version is still being built.
local function Block(owner, x, z, size, color, version, isStarter)
  return { unionUid = owner, centerX = x, centerZ = z, size = size, colorIndex = color,
    version = version, isStarter = isStarter }
end

local function Fog()
  land:InitData { Color(0.8, 0.1, 0.1, 1), Color(0.1, 0.2, 0.9, 1), Color(1, 0.8, 0.2, 1),
    Color(0.5, 0.5, 0.5, 1), Color(0.2, 1, 0.2, 1), Color(1, 0, 0, 1) }
  land:SetPlayerData(ours, 1)
  land:InitBlocks({
    Block(ours, 24, 24, 5, red, 10, true), Block(ours, 30, 23, 3, red, 12, false),
    Block(theirs, 36, 24, 7, blue, 11, true),
  }, { Block(ours, 24, 28, 3, red, 0, false) })
  World.Explore(string.rep("\x55", 625))
  Frames(20)
  Map("Nobody has explored anything")
  fog:CheckRayOccFog(cameras:GetCurCamera(), Game.Spot(0.5, 0.5), true)
  WaitFor("Create FogMap")

  fog:DigFogRect(home, "", 280, false)   -- clears the fog from the middle outwards
  WaitFor("BlitSoftFogMask")
  Seconds(3)
  Map("There is our land")

  local army, speed, way = 42, 60, 240
  fog:CreateScoutTask(army, { home, home + Vec2(way, 0) }, speed, 50, way / speed * 1000, 0, true)
  Seconds(5)
  Map("A scout has ridden to the east, and sees theirs")
  fog:DelScoutTask(army)
end

-- Tells of a border line's new colour instead of painting it.
local function TellColor(_, line, color)
  Say("  Line %d turns to %.1f, %.1f, %.1f", line, color.r, color.g, color.b)
end

local function Land()
  land:CreateBlock(ours, 28, 24, 3, red, 13, false)
  Frames(10)
  Map("A new block links ours")
  Client.Replace(Client.MapAreaLineManager, "UpdateAreaLine", TellColor)
  land:ChangeUnionFlagColor(ours, gold)
  Frames(2)
  Client.Replace(Client.MapAreaLineManager, "UpdateAreaLine", nil)

  Say("The player drags a castle to the east")
  land.AreaValidType = Client.TerritoryManager.EAreaValidType.OutAndLink
  for x = 18 * cell, 40 * cell, 5 do
    castle = x
    land:IsWorldPosValid(false, Vec3(x, 0, 21 * cell), 4, true)
    if x == 18 * cell then
      land:CreateTempBlock(x, 21 * cell, false, 3, 3 * cell, true, gold)
      Frames(3)   -- the finger rests before it drags
    end
    Frames(1)
    if x == 28 * cell then WaitFor("preview line") end
  end
  land:DelTempBlock(true)

  land:DelBlock(24, 24)
  Frames(10)
  Map("Our first block is gone")
end

local function Sky()
  local day, weather = Client.EnviromentTimeManager.Instance, Client.WeatherManager.Instance
  local sun = cameras:GetCurSceneMainLight()
  day:SetEnviroment(Client.TimeEnum.DayTime)
  Frames(2)
  Say("By day the sun has a strength of %.1f", sun.intensity)
  day:UpdateEnviroment(Client.TimeEnum.Night)
  Say("Night falls")
  Seconds(3)
  Say("By night it has %.1f", sun.intensity)

  weather:Run()
  weather:ChangeWeather(Client.WeatherEnum.Rain)
  Client.BigWorldManager.Instance:MoveCameraToHeight(44, nil, nil)   -- from higher up no drops are seen
  WaitFor("drops")   -- of the rain
  Seconds(2)
end

Client.TaskManager.CreateTask(function()
  World.Await()
  Client.GameQuality.Instance:SwitchLevelInt(2)
  Client.BigWorldManager.Instance:MoveCameraToHeight(150, nil, nil)
  Seconds(3)   -- from up there the fog shows as a mask
  for _, part in ipairs { Fog, Land, Sky } do part() end
  Client.SDKManager.Instance:QuitGame()
end)
