-- Night falls over the world, it rains, and clouds pass below a high camera:
--   ./run --step 0.05 --script content/samples/weather.lua
-- It says among others, in this order:
--   Night is falling
--   lights in the castles: on
--   It is night
--   sunlight: 0.40
--   It begins to rain
--   squares of rain: 4
--   It rains
--   contrast: -16
--   From high up no drops are seen
--   squares of rain: 0
--   The rain has ended
--   contrast: 20
--   Names lie on the ground
--   names on the ground: 2
local Say, Frames = Game.Say, Game.Frames
local find = Client.engine.SceneObject.find

-- Frames of twenty to a second.
local function Seconds(count) Frames(20 * count) end

-- How many objects show below this one.
local function Shown(root)
  local object, count = find(root), 0
  if not object then return 0 end
  local place = object:transform()
  for i = 0, place:childCount() - 1 do
    if place:child(i):object():active() then count = count + 1 end
  end
  return count
end

local sun = function() return Client.CameraManager.Instance:GetCurSceneMainLight() end
local function Picture()
  local camera = Client.CameraManager.Instance:GetBigWorldCamera()
  for _, settings in ipairs(camera:object():component("Volume").profile.settings) do
    if Client.Is(settings, Client.engine.ColorAdjustments) then return settings end
  end
end

-- What can change, in the order in which it is told.
local values = {
  { "sunlight", function() return string.format("%.2f", sun().intensity) end },
  { "its colour", function()
    local color = sun().color
    return string.format("%.2f, %.2f, %.2f", color.r, color.g, color.b)
  end },
  { "lights in the castles", function()
    return Client.CastleManager.Instance.bBanBuildingLight and "off" or "on"
  end },
  { "contrast", function() return string.format("%.0f", Picture().contrast.value) end },
  { "saturation", function() return string.format("%.0f", Picture().saturation.value) end },
  { "squares of rain", function() return Shown("RainRoot") end },
  { "clouds", function() return Shown("CloudRoot") end },
  { "names on the ground", function() return Shown("MapAreaNameRoot") end },
}

local before = {}
local function TellChanges(what)
  if what then Say(what) end
  for _, value in ipairs(values) do
    local name, now = value[1], value[2]()
    if what and before[name] ~= now then Say("  %s: %s", name, now) end
    before[name] = now
  end
end

local function Day()
  local day, times = Client.EnviromentTimeManager.Instance, Client.TimeEnum
  day:SetEnviroment(times.DayTime)
  Frames(2)
  TellChanges("It is day")
  day:UpdateEnviroment(times.Night)
  Seconds(1)
  TellChanges("Night is falling")
  Seconds(2)
  TellChanges("It is night")
end

local function RaiseCamera(height)
  local home = GetPlayerPos()
  Client.CameraManager.Instance:GetBigWorldCamera():transform():setPosition(
    Client.engine.Vec3(home.x, height, home.y - height))
end

local function Rain()
  local weather, kinds = Client.WeatherManager.Instance, Client.WeatherEnum
  weather:Run()
  weather:ChangeWeather(kinds.Rain)
  Seconds(1)
  TellChanges("It begins to rain")
  Seconds(2)
  TellChanges("It rains")
  RaiseCamera(50)
  Seconds(1)
  TellChanges("From high up no drops are seen")
  weather:ChangeWeather(kinds.Fine)
  Seconds(3)
  TellChanges("The rain has ended")
end

local function Names()
  local world = Client.BigWorldManager.Instance
  world:SetMapAreaNameVisible(true)
  Seconds(1)
  TellChanges("Names lie on the ground")
  Say("  territory 0 is cell %d", world:GetIndexByTerrId(0))
end

Client.TaskManager.CreateTask(function()
  while not World.ready do Frames(1) end
  coroutine.yield(Client.TaskManager.WaitOneSecond)   -- until the rest of the sample is silent
  coroutine.yield(Client.TaskManager.WaitOneSecond)
  Client.GameQuality.Instance:SwitchLevelInt(2)   -- lower ones have no weather
  Client.WeatherManager.Instance:Init()           -- the world has begun without it
  TellChanges()
  for _, part in ipairs { Day, Rain, Names } do part() end
  Client.SDKManager.Instance:QuitGame()
end)
