-- Bars over the characters of a level, which tell how much life each has left.
ShooterBars = ShooterBars or { known = {} }   -- bars by their character's number

local Vec3 = Client.engine.Vec3

local function Place(bar, id, height)
  local panel, settings = UIManager.Root("Shooter"):object():transform(), Client.GameSettings
  local shape, follower = bar.Root, bar.Root:object():component("UpdateItemPos")
  shape:setParent(panel:find("bars"), false)   -- bars lie behind all buttons, and hide with them
  follower:SetScaleFactory(panel:rect().width / settings.GetScreenWidth(), panel:rect().height / settings.GetScreenHeight())
  local character, offset = 8, Client.engine.Vec2(0, 0)
  follower:InitTrackPos(panel, nil, character, shape, id, Vec3(0, height > 0 and height or 2, 0), offset)
  follower:SetHUDVisible(true)
end

function ShooterBars.Show(id, life, limit, height)
  if life <= 0 then return ShooterBars.Hide(id) end   -- the blow that fells somebody is told last
  local bar = ShooterBars.known[id]
  if bar then bar.share = life / limit end
  if bar or not UIManager.Root("Shooter") then return bar and bar.update() end
  local model = Client.ResActor()
  bar = { model = model, share = life / limit }
  function bar.update()
    -- The bar has no root while it loads. Asking for that may bring the news that the character has fallen, and the bar
    -- with him.
    local shape = model.Root
    if shape then shape:find("life"):setLocalScale(Vec3(bar.share, 1, 1)) end
  end
  ShooterBars.known[id] = bar
  model:Start()
  model:LoadRes("UIV2/UIPanel/ShooterBar")
  Client.TaskManager.CreateTask(function()
    while not model.isValid do Game.Frames(1) end
    if ShooterBars.known[id] ~= bar then return model:Destroy() end   -- the character has fallen meanwhile
    Place(model, id, height)
    bar.update()
  end)
end

function ShooterBars.Hide(id)
  local bar = ShooterBars.known[id]
  ShooterBars.known[id] = nil
  if bar and bar.model.isValid then bar.model:Destroy() end   -- a bar that still loads goes by itself
end

function ShooterBars.HideAll()
  for id in pairs(ShooterBars.known) do ShooterBars.Hide(id) end
end
