-- What the levels of quality mean.
QualityConfig = QualityConfig or {}

local levels = {
  [0] = { -- low
    shadow = false, shadowMap = 512, softShadow = false, movingShadow = false, smoothing = 0,
    resolution = 0.75, bloom = false, highRange = false, shaderLod = 150, sharpTextures = false,
    streaming = { 1, 3, 1, 256 }, tracks = false, crossFade = false, blur = false,
    roads = { 0, 512, 0 }, cutEffects = { 0, 0, -1, -1, -2, -2, -2, -2, -2 },
  },
  { -- normal
    shadow = true, shadowMap = 1024, softShadow = false, movingShadow = false, smoothing = 0,
    resolution = 0.9, bloom = false, highRange = false, shaderLod = 200, sharpTextures = false,
    streaming = { 1, 2, 0, 512 }, tracks = false, crossFade = false, blur = true,
    roads = { 1, 512, 0 }, cutEffects = { 0, 0, 0, -1, -1, -1, -2, -2, -2 },
  },
  { -- high
    shadow = true, shadowMap = 2048, softShadow = true, movingShadow = true, smoothing = 1,
    resolution = 1, bloom = true, highRange = true, shaderLod = 300, sharpTextures = true,
    streaming = { 0, 2, 0, 512 }, tracks = true, crossFade = true, blur = true,
    roads = { 1, 1024, 0 }, cutEffects = { 0, 0, 0, 0, 0, -1, -1, -1, -1 },
  },
  { -- ultimate
    shadow = true, shadowMap = 4096, softShadow = true, movingShadow = true, smoothing = 2,
    resolution = 1, bloom = true, highRange = true, shaderLod = 400, sharpTextures = true,
    streaming = { 0, 2, 0, 1024 }, tracks = true, crossFade = true, blur = true,
    roads = { 1, 2048, 1 }, cutEffects = {},
  },
}

-- The player's choice, if there is one.
local function Bloom(level)
  local quality, kinds = Client.GameQuality.Instance, Client.GameQuality.GameCustomEnum
  if not quality.IsBloomCustom then return level.bloom end
  return quality:GetCustomSettings(kinds.Bloom) == Client.GameQuality.SwitchEnum.On
end

local function Apply(number)
  local level, quality = levels[number], Client.GameQuality.Instance
  quality:SetShadow(level.shadow)
  quality:SetShadowMapResolution(level.shadowMap)
  quality:SetSoftShadowMap(level.softShadow)
  quality:ConfigDynamicShadowPass(level.movingShadow)
  quality:SetAA(level.smoothing)
  quality:SetSceneCameraResolution(level.resolution)
  quality:SetBloomEnable(Bloom(level))
  quality:SetHDR(level.highRange)
  quality:SetShaderLod(level.shaderLod)
  quality:SetQualityAnisoFilter(level.sharpTextures)
  quality:SetTextureStreamingSetting()
  quality:SetTrackAvailable(level.tracks)
  quality:SetAnimCrossFade(level.crossFade)
  quality:SetAnimBakeShadowAvailable(not level.shadow)
  quality:SetUIBlur(level.blur)
  quality:OpenBakeRoad(table.unpack(level.roads))
  quality:SetCutEffectLOD(#level.cutEffects, level.cutEffects)
end

function QualityConfig.SetLowLevel() Apply(0) end
function QualityConfig.SetNormalLevel() Apply(1) end
function QualityConfig.SetHighLevel() Apply(2) end
function QualityConfig.SetUltimateLevel() Apply(3) end

-- Textures that are there only in the sizes that cameras need: 1 for on, how many of the largest sizes
-- may be missing, how many are always left out, and the memory for them in MB.
function QualityConfig.GetTextureStreamingSetting()
  return levels[Client.GameQuality.Instance.CurQualityLv].streaming
end

-- The more there is to see, the higher the level of effects, from 0 to 2. It tells how many effects one
-- emitter may show, and how many seconds must lie between two of the same kind; -1 is no limit.
local effectCounts = { [0] = 10, 6, 3 }
local effectPauses = { [0] = -1, 0.2, 0.5 }
function QualityConfig.GetEffectCountByLevel(level)
  return effectCounts[math.min(level, 2)]
end
function QualityConfig.GetWorldEffectTotalFreq(level)
  return effectPauses[math.min(level, 2)]
end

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

-- The highest level of detail of shaders in the world, for each quality: simpler ones from higher up.
function QualityConfig.GetShaderLod(quality)
  local near = levels[quality].shaderLod
  return { Near = near, Middle = near - 50, Far = 100 }
end

-- The camera heights that count as 0 near, 1 middle and 2 far.
local distances = { [0] = { Min = 0, Max = 30 }, { Min = 30, Max = 80 }, { Min = 80, Max = 1000 } }
function QualityConfig.GetShaderDistance(distance)
  return distances[distance]
end

-- Each band of camera heights has its shadow operation.
function QualityConfig.DisableReceiveShadow(operation, band) end

-- Whether the fog's mask follows the camera, its lowest and highest place, and the camera's lowest height
-- with the way to its highest.
function QualityConfig.GetFogMaskParams()
  return { 1, 1, 6, 8, 60 }
end
