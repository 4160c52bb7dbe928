-- The rules switch through the four levels of quality. With --record a file tells what each frame drew
-- (features.lua and shadows.lua draw more):
--   ./run --step 0.1 --script content/samples/quality.lua
-- It says among others, in this order:
--   low quality
--   shadow map: 512
--   ultimate quality
--   shadow map: 4096
--   A cutscene locks the bloom
--   bloom: false
--   The cutscene ends
--   bloom: true
local quality = Client.GameQuality.Instance
local Say, Seconds = Game.Say, Game.Seconds

-- What the levels change, in the order in which it is told.
local settings = {
  { "shadow map", function() return quality:GetCurMainLightShadowmapResolution() end },
  { "soft shadows", function() return quality.IsSoftShadowEnable end },
  { "part of the full resolution", function() return string.format("%.2f", quality:GetCurGlobalCameraResolution()) end },
  { "bloom", function() return quality.IsBloomEnable end },
  { "shader detail", function() return quality:GetCurShaderLod() end },
  { "footprints", function() return quality.IsTrackAvailable end },
  { "cross-fades", function() return quality.IsAnimCrossFade end },
  { "blur behind panels", function() return quality.ISUICanBlur end },
}

local before = {}
local function TellChanges()
  for _, setting in ipairs(settings) do
    local name, value = setting[1], setting[2]()
    if before[name] ~= value then Say("  %s: %s", name, value) end
    before[name] = value
  end
end

local function Levels()
  for level, name in ipairs { "low", "normal", "high", "ultimate" } do
    Say("The player chooses %s quality", name)
    -- This setting is kept for the next start.
    quality:SetCustomSettingsInt(Client.GameQuality.GameCustomEnum.GameQuality, level - 1)
    quality:SwitchLevelInt(level - 1)
    TellChanges()
    Seconds(2)
  end
end

-- A cutscene wants no bloom, whatever the player sets meanwhile.
local function Lock()
  Say("A cutscene locks the bloom")
  quality:LockSetBloom(false)
  TellChanges()
  quality:SetBloomEnable(true)
  Say("  still %s after the player has switched it on", quality.IsBloomEnable)
  quality:CancelLockSetBloom()
  Say("The cutscene ends")
  TellChanges()
end

Client.TaskManager.CreateTask(function()
  World.Await()
  local home = GetPlayerPos()
  City.Settle(Client.engine.Vec3(home.x, 0, home.y))   -- a city gives the levels of quality something to show
  World.AwaitCurtain()
  for _, section in ipairs { Levels, Lock } do section() end
  quality:ClearAllLocalQualitySettings()
  Client.SDKManager.Instance:QuitGame()
end)
