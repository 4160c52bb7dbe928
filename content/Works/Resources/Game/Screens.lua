-- Screens. Each is a panel, whose root gives its components and plays its way in and out.
UIManager = UIManager or { open = {}, leaving = {} }   -- open panels by name, and those on their way out

-- The user interface has a camera of its own, where the host has opened the start scene.
function UIManager.Start()
  local camera = Client.engine.SceneObject.find("UICanvas(Clone)/UICamera")
  if not camera then return end
  Client.CameraManager.Instance:SetUICamera(camera:component("Camera"))
  UIManager.FitScreen()
end

-- Gives the user interface a unit for each pixel, also when the screen has changed.
function UIManager.FitScreen()
  local camera = Client.CameraManager.Instance:GetUICamera()
  if camera then camera.orthographicSize = Client.GameSettings.GetScreenHeight() / 2 end
end

-- Lowers or lifts the curtain, which hides how a place is built until all is there. Meanwhile the sails of its mill
-- turn.
function UIManager.Curtain(isDown)
  local screen = Client.engine.SceneObject.find("UICanvas(Clone)")
  local curtain = screen and screen:transform():find("Curtain")
  if curtain then curtain:object():setActive(isDown) end
  UIManager.isCurtainDown = isDown
  UIManager.TurnSails()
end
function UIManager.TurnSails()
  if not UIManager.isCurtainDown then return end   -- else each frame would search the whole scene for them
  local sails = Client.engine.SceneObject.find("UICanvas(Clone)/Curtain/Mill/Sails")
  if sails then sails:transform():setLocalEulerAngles(Client.engine.Vec3(0, 0, -50 * Client.engine.Time.now() % 360)) end
end

-- The root of a panel that is open. A panel whose model has just come isn't on the screen yet.
function UIManager.Root(name)
  local panel = UIManager.open[name]
  local root = panel and panel.Root
  return root and root:parent() and root:object():component("UIPrefabManifest")
end

-- Opens a panel. fill(parts) gets its components by the numbers that its file gives them, before it comes in; ready(),
-- if given, is called once: when the panel is there, or closed before that.
function UIManager.Open(name, fill, ready)
  if UIManager.Root(name) then return ready and ready() end
  UIManager.Close(name)   -- the same panel may still be loading
  local panel = Client.ResActor()
  UIManager.open[name] = panel
  panel:Start()
  panel:LoadRes("UIV2/UIPanel/" .. name)
  Client.TaskManager.CreateTask(function()
    while UIManager.open[name] == panel and not panel.isValid do Game.Frames(1) end
    if UIManager.open[name] ~= panel then return ready and ready() end
    panel.Root:setParent(Client.engine.SceneObject.find("UICanvas(Clone)/UIRoot"):transform(), false)
    local root, parts = UIManager.Root(name), {}
    if not root then error("the root of the panel " .. name .. " has no UIPrefabManifest") end
    for number, part in pairs(root.UiManifestDic) do parts[number] = part.component end
    fill(parts)
    root:PlayEnterGroupSequence(false, ready)
  end)
end

-- Closes a panel, which leaves first; gone(), if given, is called then.
function UIManager.Close(name, gone)
  local panel, root = UIManager.open[name], UIManager.Root(name)
  UIManager.open[name] = nil
  if panel then UIManager.leaving[panel] = true end
  local function Remove()
    if panel then
      UIManager.leaving[panel] = nil
      panel:Destroy()
    end
    if gone then gone() end
  end
  if root then root:PlayExitGroupSequence(false, Remove) else Remove() end
end

-- Closes all panels at once, since nobody waits for their way out any more.
function UIManager.CloseAll()
  for _, panel in pairs(UIManager.open) do panel:Destroy() end
  for panel in pairs(UIManager.leaving) do panel:Destroy() end
  UIManager.open, UIManager.leaving = {}, {}
end

-- A blurred picture behind a panel is shared by all over the same view, and taken without the panel.
function UIManager.IsPanelNeedCacheCapture(name) return true end
function UIManager.IsPanelNeedOpenSelf(name) return false end

-- Shows news in the lower bar of the world's screen, which is there for 6 seconds, or until the next news.
local latest = 0
local function ShowNews(text)
  local main = UIManager.Root("Main")
  if not main then return end
  main.UiManifestDic[2].component.text = text
  main.UiManifestDic[5].component:object():setActive(text ~= "")
end
function UIManager.TellNews(text)
  latest = latest + 1
  local own = latest
  ShowNews(text)
  if text == Game.texts.found then return end   -- a newcomer may take his time
  Game.After(6, function() if own == latest then ShowNews("") end end)
end

-- The screen of the world map. Its welcome goes after some seconds, and doesn't come again after each adventure.
local isWelcome = true
function UIManager.OpenMain()
  local cameras = Client.CameraManager.Instance
  Client.UIHelper.ChangeCameraRenderType(cameras:GetUICamera(), true)   -- the panels are drawn on top of the world
  UIManager.Open("Main", function(parts)
    UIManager.open.Main.Root:setAsFirstSibling()   -- this panel lies below all others
    local title, market = parts[1], parts[3]
    title.text = Game.texts.hello
    local welcome = title:transform():parent():object()
    welcome:setActive(isWelcome)
    isWelcome = false
    Game.After(6, function() if not Client.IsNull(welcome) then welcome:setActive(false) end end)
    UIManager.TellNews(City.home and (World.news or "") or Game.texts.found)
    World.news = nil
    parts[4].text, parts[7].text = Game.texts.market, Game.texts.adventure
    parts[6]:AddListener(Maze.Open)
    market:AddListener(function()
      print(Game.texts.market)
      Market.Open()
    end)
  end)
end
