-- Before the game begins, the content is brought to the version that the network offers.
ContentCheck = {}

local states = Client.Vorn.Fsm
local request    -- for that version
local shown = "" -- what the update screen has told last

local function EnterState(name)
  states.FsmManager.Instance:ChangeState(states.EFsmStateType[name])
end

-- The screen's texts, since nobody sees a picture here.
local function PrintScreen()
  local find = Client.engine.SceneObject.find
  local panel = "UICanvas(Clone)/UIRoot/UILoading(Clone)/loadingPanel/"
  local tip, percent = find(panel .. "loadtip"), find(panel .. "percent")
  if not tip then return end
  local text = tip:component("TextView").text .. "  " .. percent:component("TextView").text
  if text ~= shown then print(text) end
  shown = text
end

function ContentCheck.Start()
  local assets = Client.Vorn.Res
  if assets.AssetSystem.LoadMode ~= assets.EAssetLoadMode.BundleMode then
    EnterState("Game")   -- loose files are always new
    return
  end
  request = Client.Vorn.Download.WebGetRequest(
    Client.SDKManager.Instance.GameConfig.CDNUrl .. "/GameVersion.txt")
  request:DownLoad()
end

function ContentCheck.Update()
  PrintScreen()
  if not request or not request:IsDone() then return end
  local version = request:GetText()
  request:Dispose()
  request = nil
  if version then
    EnterState("CheckResUpdate")
    states.FsmManager.Instance:SendMesg(version)
  else
    EnterState("Game")   -- nobody answers: play with what is there
  end
end
