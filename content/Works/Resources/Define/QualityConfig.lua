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

function QualityConfig.EnterIdleLowBatteryMode() end
function QualityConfig.EnterUserLowBatteryMode() end
function QualityConfig.ExistLowBatteryMode() end
