-- Numbers of the game that the client asks for.
GlobalConfig = GlobalConfig or {}

-- Memory in MB from which the client makes room; 0 is no limit.
function GlobalConfig.GetMaxMonoUsedSize()
  return 512
end

-- Seconds over which the frame rate is averaged.
function GlobalConfig.GetAnalysisAverageFPSDelay()
  return 10
end

local Vec2 = Client.engine.Vec2
local function Answer(values)
  for name, value in pairs(values) do
    GlobalConfig[name] = function() return value end
  end
end

-- Sizes of the world map. The maker of the sample's map counts on these.
Answer {
  GetLogicSize = 4,                         -- units to a tile
  GetWorldLogicSize = Vec2(1200, 1200),     -- the world's size in tiles
  GetMapTileSize = Vec2(480, 480),          -- units to a block
  GetClientMapCellCount = Vec2(10, 10),     -- the world's size in blocks
  GetClientMapBeginPos = Vec2(-480, -480),  -- the corner where the fog begins
  GetWorldFogSize = Vec2(5760, 5760),
  GetWorldFogLogicSize = Vec2(1440, 1440),  -- size of the fogged land in tiles
  GetTerritorySize = 20,                    -- units to a cell of a territory
  GetTerritoryMapSize = Vec2(240, 240),
  GetMapLoadAllByLod = 6,                   -- the band from which blocks show all that stands on them
  GetBuildRotation = 0,
  GetCastleRadius = 3,
  GetHighTowerArea = { x = 2300, y = 2300, width = 200, height = 200 },
  GetHighTowerBlockRes = "models/prefabs/high_tower",
  GetResLvScale = 4800,                     -- a side of the sheet that shows where the map is rich
  GetShowResLvLod = 5,                      -- the band from which that sheet shows
  GetWorldBakeTexPath = "models/textures/world_bake",          -- the plain ground below everything
  GetWorldBoundaryResPath = "models/prefabs/world_boundary",   -- the border's model; from the next band on "…_lod1"
  WaterBoundarySwitchLod = 4,
  GetBlockMatPath = "Materials/Block",                         -- built in: the border of blocked ground
  GetExploreBuildPriorityTab = { [1001] = 0, [1002] = 1 },   -- how urgent kinds of empty places are; 0 is first
  GetPreloadFactor = 0.5,                   -- kinds of this weight and more get 10 copies ahead, others 5
  LevelMapWorldSize = Vec2(100, 100),       -- size of every level's map
}
explore_buildConfig_Len = 5   -- how many levels of urgency empty places have

-- The fog of war. Its blocks always have 8 points to a side.
Answer {
  FogBaseLogicScale = 3,            -- tiles to a side of a fog point
  FogHeight = 6,
  FogUpdateTexLength = 0.2,         -- seconds until a change shows
  GetFogDirtyAfterUncover = 0.5,    -- seconds until a change by rules, scouts or alliances shows
  GetFogUncoverAnimDelay = 0.5,     -- seconds that an animation of the fog lasts
  GetFogCoverAnimDelay = 0.5,
  GetFogBoundGray = 0.5,
  GetFogUVOffset = Vec2(0, 0),
  GetFogAnimPositionOffset = Client.engine.Vec3(0, 0, 0),
  MaskVisibleLod = 6,               -- above this band of heights the mask shows
  GetFogMat = "models/materials/fog",
  GetFogSelectPrefabPath = "models/prefabs/fog_select",
  GetFogUncoverPrefabPath = "models/prefabs/fog_uncover",
  GetFogCoverPrefabPath = "models/prefabs/fog_cover",
}

-- The border lines of territories, by bands of camera heights.
local wide, solid = {}, {}   -- shader values of broken and of solid lines, by band
for band = 0, 8 do wide[band], solid[band] = 2, 7 end
Answer {
  GetAreaLineInvisibleLod = 0,              -- up to this band no lines show
  GetAreaLineLodTab = 8,                    -- up to this band lines are narrow, with round corners
  GetAreaLineLodFactor = wide,
  GetAreaLineSolidLodFactor = solid,
}

-- The world's camera: heights in units, fields of view in degrees.
Answer {
  GetBigWorldCameraMinHeight = 3.5,
  GetBigWorldCameraMaxHeight = 200,
  GetBigWorldCityHeight = 13.5,     -- up to this height pinches are slow, and fingers meet the houses of a city
  GetEnterCameraHeight = 12,        -- lower than that, so that the player arrives among his houses
  GetDefaultCameraHeight = 60,      -- glides from above this height are dives
  GetOutWorldCityHeight = 15,       -- the camera's lowest height away from cities
  GetSmallWorldCameraMinHeight = 8,
  GetSmallWorldCameraMaxHeight = 60,
  GetMinCameraFov = 8,
  GetMaxCameraFov = 30,
  MinShrinkMagnifySpeed = 0.12,     -- speed of a pinch near the ground, high up, and over a city
  MaxShrinkMagnifySpeed = 3.3,
  StaticShrinkMagnifySpeed = 0.15,
  CamBottomSpringSpeed = 0.2,       -- seconds in which a camera that is too low rises
  GetCameraMoveArea = Vec2(4799, 4799),
}

-- Areas around what the camera sees, as multiples of it. An area moves on when the view has used up this part of its
-- margin.
Answer {
  GetPreivewScale = 2,              -- the area that is loaded
  GetDefShadowScale = 2,            -- the area whose still things cast shadows
  GetPreviewViewFireScale = 0.5,
  GetPreviewMinSize = 10,
  GetLodScale = 3,                  -- the area of which the server tells
  GetAOIFireScale = 0.5,
  GetAoiMinSize = Vec2(40, 40),
  GetZoomOutScale = 1.2,
  GetUpdateViewCheckInterval = 0.1, -- seconds between two requests to the server
  GetServerAOILayer = { 0, 30, 80, 201 },   -- heights at which the server tells more or less
}

-- Heights of the camera between which the rules hear of a press on the ground.
function GetIntListGlobalOption(name)
  return name == "fast_select_lod" and { 3.5, 60 } or {}
end

-- The endless land: its size and place, a margin that the camera keeps, and the heights of the camera.
Answer {
  EndlessMapWorldSize = Vec2(60, 60),
  EndlessMapCenter = Vec2(480, 480),
  EndlessMapWorldBound = Vec2(5, 5),
  GetEndlessHeightArea = Vec2(8, 30),
}

-- The camera over the map of a level: its heights, and the margin that it keeps.
Answer {
  GetPvpCameraHeightArea = Vec2(8, 30),
  LevelMapWorldBound = Vec2(10, 10),
}

-- Levels of detail by the camera's distance, for who prefers them to the map's height points.
Answer {
  GetLoadAdapterBoundScale = 1,
  GetLodDistance = 20,
  GetLodAdpaterStep = 5,
}

-- Smoke and the like of many places is drawn as one, while the camera is no higher than over a city.
Answer { IsParticleBatchAvailable = true }

-- The sounds of the world: the source that all places copy, the side of a tile whose sounds share one,
-- and where the sounds of battles, marches and skills go.
function GetDefineAudioPath() return "audio/define_source" end
Answer {
  GetAudioSouceTileSize = 20,
  GetWarMixer = "audio/mixer/master",       -- each sound goes to the group of its name
  GetMarchMixer = "audio/mixer/master",
  GetMarchMixerGroupName = "March",
  GetSkillMixer = "audio/mixer/master",
  GetSkillMixerGroupName = "Skill",
}

-- The camera from which the world's shadows are drawn.
Answer {
  GetShadowBoundScale = 1,
  GetShadowProxyCameraBigWorldDistance = 40,
}

-- Rain takes these colours of the picture: red, green, blue, contrast and saturation in the rain, the same
-- in fine weather, and the seconds between them.
function GlobalConfig.GetWeatherParams()
  return { 0.76, 0.79, 1, -16, 45, 1, 1, 1, 20, 5, 2 }
end

-- Clouds below a camera that is high up.
function GlobalConfig.GetCloudParam()
  return {
    CloudLod = 6,                  -- the lowest band of camera heights with clouds
    MaxCloudCount = 8,
    SpwanDelta = 5,                -- a change of the camera's height that makes all clouds anew
    CloudMinDistance = 22,         -- from the camera, and yet above all that stands on the ground
    CloudMaxDistance = 30,
    CloudMaxHeightDistance = 30,   -- distance from a camera at its greatest height
    ChangeDelay = 20,              -- seconds that a cloud lives
    MoveSpeed = 0.02,              -- units that a cloud drifts in a frame
    ScaleFrom = 1, ScaleTo = 1.5,
    CloudTilling = 0.5,            -- part of the picture's side that shows one cloud
    AlphaFrom = 0, AlphaTo = 1,
    AlphaUPPoint = 0.2,            -- parts of a cloud's life: when it has faded in, begins to fade out, has grown
    AlphaDownPoint = 0.8,
    ScaleChangePoint = 0.5,
  }
end
Answer { GetCloudPath = "models/prefabs/cloud" }

-- The areas of the world, whose names lie on the ground. Game/Lands.lua adds the realms.
GlobalConfig.areas = GlobalConfig.areas or {
  { name = "Green Valley", place = Vec2(486, 506) },
  { name = "High Rocks", place = Vec2(2400, 2400) },
}
local function OfAreas(field)
  local values = {}
  for id, area in ipairs(GlobalConfig.areas) do values[id] = field and area[field] or id end
  return values
end
function GetMapAreaIdList() return OfAreas() end
function GetMapAreaNameList() return OfAreas("name") end
function GetMapAreaPosList() return OfAreas("place") end
Answer { GetResLogicMapSize = 20 }   -- cells of the resource map in a row

-- How far the camera gets while a tutorial holds it.
function GetGuideCameraViewAreaMin() return Vec2(440, 440) end
function GetGuideCameraViewAreaMax() return Vec2(520, 520) end

-- Where the player lives.
function GetPlayerPos() return Vec2(480, 480) end

-- How large the plates over the world are, by the height of the camera.
function GetHeightScale()
  return { { camera_low = 3.5, camera_high = 201, scale_init = 1.2, scale_end = 0.8 } }
end
