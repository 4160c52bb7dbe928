-- Before the game begins, the content is brought to the version that the network offers.
ContentCheck = ContentCheck or {
  request = nil,   -- the request for the network's version
  shown = nil,     -- what the update screen has told last
  isOver = false,  -- the game has begun
}

local states = Client.Vorn.Fsm

local function EnterState(name)
  states.FsmManager.Instance:ChangeState(states.EFsmStateType[name])
end

local function UpdateScreen(child)
  return Client.engine.SceneObject.find("UICanvas(Clone)/UIRoot/UILoading(Clone)" .. child)
end

-- Prints the texts of the update screen, since nobody sees a picture here.
local function PrintScreen()
  local tip, percent = UpdateScreen("/loadingPanel/loadtip"), UpdateScreen("/loadingPanel/percent")
  if not tip then return end
  local text = percent:component("UText").text .. " " .. tip:component("UText").text
  if text ~= ContentCheck.shown then print(text) end
  ContentCheck.shown = text
end

-- The version in an answer, such as "1.0.2", or nil when another page has come. Editors may put a mark or an empty line
-- before it.
local function VersionIn(answer)
  return answer and answer:gsub("^\u{FEFF}", ""):match("^%s*(%d+%.%d+%.%d+)%s*$")
end

function ContentCheck.Start()
  ContentCheck.isOver = false
  local assets = Client.Vorn.Res
  if assets.AssetSystem.LoadMode ~= assets.EAssetLoadMode.BundleMode then
    EnterState("Game")   -- loose files are always new
    return
  end
  ContentCheck.request = Client.Vorn.Download.WebGetRequest(
    Client.SDKManager.Instance.GameConfig.CDNUrl .. "/GameVersion.txt")
  ContentCheck.request.Timeout = 5   -- seconds of silence until the request fails
  ContentCheck.request:DownLoad()
end

-- Called when the game begins: closes the update screen.
function ContentCheck.Close()
  ContentCheck.isOver = true
  local screen = UpdateScreen("")
  if screen then screen:setActive(false) end
end

function ContentCheck.Update()
  if ContentCheck.isOver then return end   -- else the screen would be looked for among all that stands in the world
  PrintScreen()
  local request = ContentCheck.request
  if not request or not request:IsDone() then return end
  local version = VersionIn(request:GetText())
  local failure = request:HasError() and request:Failure() or "no version is there"
  request:Dispose()
  ContentCheck.request = nil
  if version then
    EnterState("CheckResUpdate")
    states.FsmManager.Instance:SendMesg(version)
  else
    print("No new content from " .. request.URL .. ": " .. failure)
    EnterState("Game")   -- plays with the content that is there
  end
end
