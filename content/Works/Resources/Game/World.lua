-- The world map, as far as it stands: its camera, its levels of detail and a few trees.
World = { ready = false, trees = {} }

local function Run(module)
  Client.Game.Instance:RegisterModuleAndRun(module.Instance)
end

local function Plant(kind, place)
  local trees = World.trees
  local info = Client.MapConfigManager.Instance:GetMapActor():GetMapActorInfo(kind)
  local _, tree = Client.MapTreeManager.Instance:SpwanTree(info.Id, info.PrefabName, false, false)
  tree:SetTargetName(kind .. #trees + 1)
  tree:SetPosition(place, false)
  tree:AdjustCurLod()   -- loads its model
  trees[#trees + 1] = tree
end

local function OnMapLoaded()
  local home = GetPlayerPos()
  local cameras = Client.CameraManager.Instance
  cameras:LoadCamera(Client.CamEnum.BIGWORLD)
  Client.RenderPipeLineManager.Instance:Init()
  Client.GameQuality.Instance:SwitchDefaultQuality()   -- at the login there was no pipeline yet
  Run(Client.CameraManager)
  Run(Client.ShadowMananger)
  Run(Client.MapTreeManager)
  Run(Client.BigWorldEnvironmentManager)
  Run(Client.MapAreaManager)
  Run(Client.EffectAudioManager)
  Run(Client.ActionSequenceManager)   -- starts effects a few a frame
  Run(Client.EffectMngr)
  Run(Client.ParticleBatchManager)
  Run(Client.LodManager)
  cameras:MoveBigWorldCamera(Client.engine.Vec3(home.x, 0, home.y), true)
  Client.BigWorldEnvironmentManager.Instance:Init()
  Run(Client.LodAdapterManager)
  Run(Client.LodShaderManager)
  for i, kind in ipairs { "Oak", "Oak", "Rock" } do
    Plant(kind, Client.engine.Vec3(home.x + 2 * i, 0, home.y + i))
  end
  World.Explore(string.rep("\xAA", 625))   -- all of it
  Run(Client.MapAreaLineManager)
  Client.TerritoryManager.Instance:OnMapLoad()
  World.ready = true
end

-- What the player has explored, as the server tells it: two bits for each block of 8 x 8 fog points, 1 for
-- fog, 2 for clear ground, 3 for both. A word for each of the latter follows.
function World.Explore(bytes)
  Client.BigworldFogManager.Instance:RunWithFogBytes(bytes, 0, {})
end

function World.Open()
  Client.ResManager.Instance:LoadPipelineAsset("Pipeline/Standard")
  Client.TerritoryManager.Instance:OnMapUnload()   -- what is left of an earlier stay
  Client.MapConfigManager.Instance:OnDestroy()
  Client.RenderPipeLineManager.Instance:OnDestroy()
  Client.GameSceneManager.Instance:LoadAdditionScene("scenes/world", true, function()
    Client.MapConfigManager.Instance:Init(OnMapLoaded, Client.WorldEnum.BigWorld, -1)
  end)
end

-- The camera follows the fingers, unless they are on the user interface.
function World.Update(seconds)
  if not World.ready then return end
  local fingers = Client.UInput.Instance
  fingers:Tick(seconds)
  if not fingers.isTapUI then
    Client.CameraManager.Instance:GetCurCameraController():Tick(seconds)
  end
end

-- What camera, fog and territories tell, by its number. Whoever wants to hear it puts a function here.
World.events = {}
for _, event in ipairs { "UpdateMapInfo", "SCENELODCHANGE", "LODCHANGE", "CamDiveEvent",
                         "CamReachLimitHeight", "CamReachLimitArea", "OnCameraVisibleChange",
                         "WorldFogBlockChange", "WorldFogBlockClick",
                         "TerritoryPosValidChange", "TerritoryBlockCalEnd" } do
  World.events[Client.LuaEventKey[event]] = function() end
end
