-- What the levels of quality mean.
QualityConfig = {}

function QualityConfig.SetLowLevel() end
function QualityConfig.SetNormalLevel() end
function QualityConfig.SetHighLevel() end
function QualityConfig.SetUltimateLevel() end

-- How many waiting actions of a kind run in a frame: 1 effects, 2 head-up display, 3 castles.
function QualityConfig.GetActionMaxCount(kind)
  return 2
end

-- Frames a second below which a device of this level counts as overloaded.
function QualityConfig.GetGameFpsOverloadValue(deviceLevel)
  return 20
end

-- Power saving. The last one brings the settings back, also before another reason joins.
local SetFrameRates = Client.GameSettings.SetDefualtFrameRate   -- normal, while the camera moves

function QualityConfig.EnterIdleLowBatteryMode()   -- nobody has touched the screen for five minutes
  SetFrameRates(10, 30)
end

function QualityConfig.EnterUserLowBatteryMode()   -- the player asked for it
  SetFrameRates(20, 30)
end

function QualityConfig.ExistLowBatteryMode()
  SetFrameRates(30, 60)
end
