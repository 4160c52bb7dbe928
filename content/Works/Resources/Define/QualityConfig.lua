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

-- The highest level of detail of shaders, near to far, for each quality from 0, the lowest, to 3.
function QualityConfig.GetShaderLod(quality)
  return { Near = 300, Middle = 200, Far = 100 }
end

-- The camera heights that count as 0 near, 1 middle and 2 far.
local distances = { [0] = { Min = 0, Max = 30 }, { Min = 30, Max = 80 }, { Min = 80, Max = 1000 } }
function QualityConfig.GetShaderDistance(distance)
  return distances[distance]
end

-- Each band of camera heights has its shadow operation.
function QualityConfig.DisableReceiveShadow(operation, band) end
