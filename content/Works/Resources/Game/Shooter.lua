-- The shooting game: the road into a level and out of it, and what the player sees there.
Shooter = Shooter or { news = {}, steps = {} }

local Keys, game = Client.LuaEventKey, Client.Vorn.ShootingGame
Shooter.levels = {   -- their first hero has the skills of the panel's buttons
  [1] = {
    id = 1, auto = true, scenePath = "models/prefabs/shoot_yard", maxTime = 180, power = 50,
    mapInfoConfigPath = "Asset/shoot_yard_layout", mapEventConfigPath = "Asset/shoot_yard_events",
    navmeshDataPath = "models/prefabs/shoot_yard_navmesh", boxcolliderPath = "models/prefabs/shoot_yard_walls",
    difficultyParam = 1, useWeaponsIdList = { 1001, 1002 }, heroIdList = { 2001, 2002 }, heroLevelList = { 1, 1 },
    heroSkillIdList = { { 100002, 102901, 100501, 101301, 102501 }, {} }, propertyIdList = {},
  },
}

-- ready() is called when the level can be played.
function Shooter.Enter(level, ready)
  Shooter.ready = ready
  if World.ready then World.Close() else Client.BigWorldManager.Instance:ExitSceneManager() end
  Client.GameSceneManager.Instance:LoadAdditionScene("scenes/shooter", true, function()
    World.ShowFirstCamera(false)
    Client.BigWorldManager.Instance:ChangeSceneManager(Client.ESceneType.Shoot)
    Shooter.Load(level)
  end)
end
-- Also the next one, once the last has gone.
function Shooter.Load(level) game.ShootGameManager.Instance:LoadMapInfo(Shooter.levels[level]) end

World.events[Keys.ShootInitEvent] = function()
  UIManager.Open("Shooter", function(parts)
    local input = game.InputManager.Instance
    input.inputMove, input.attackButtons, input.lightSaberAttackButton = parts[1], parts[2], parts[3]
    input:DoStart()
    Shooter.title = parts[4]
    for slot = 0, 4 do parts[5 + slot]:SetSkillData(slot) end
    game.ShootGameManager.Instance:StartShootEvent()
    if Shooter.ready then Shooter.ready() end
  end)
end

-- The level has gone. Whoever wants another one asks for it from the next frame on.
World.events[Keys.ShootExitEvent] = function()
  UIManager.Close("Shooter")
  Shooter.talk = nil
  Game.After(0, function() if Shooter.left then Shooter.left() end end)
end

-- Steps of a level's script. What is only shown is done at once.
World.events[Keys.ShootingGameEvent] = function(key, node, ...)
  local step = Shooter.steps[key]
  if step then return step(node, ...) end
  if type(node) == "userdata" then node.isComplete = true end
end
-- A talk stays for 3 seconds. In automatic battle the client asks for the next one.
local talks = { "Beetles! There is a launcher in the yard.", "Something big is coming." }
Shooter.steps[1] = function(node, id)
  Shooter.talk, Shooter.title.text = node, talks[id]
  Game.After(3, function()
    if Shooter.talk == node then GotoNextDialog() end
  end)
end
function CheckIsShowDialog() return Shooter.talk ~= nil end
function GotoNextDialog()
  Shooter.talk.isComplete = true
  Shooter.talk, Shooter.title.text = nil, ""
end
local work = 0   -- the latest one
Shooter.steps[4] = function(node, kind, id, seconds)
  local own = work
  Game.After(seconds, function()
    if own == work then node.isComplete = true end
  end)
end
Shooter.news[7] = function() work = work + 1 end   -- the player has turned away from it
Shooter.steps[21] = function(_, boss) Shooter.title.text = boss end
Shooter.steps[22] = function() Shooter.title.text = "" end
Shooter.steps[12] = function() game.ShootGameManager.Instance:EndLevel() end   -- won
local function OfferPickUp(node)   -- while it lies at the player's feet
  local offered = game.ShootGameManager.Instance:GetActiveEvent()
  Client.TaskManager.CreateTask(function()
    while game.ShootGameManager.InstanceIfAlive() and game.ShootGameManager.Instance:GetActiveEvent() == offered do
      Game.Frames(1)
    end
    node.isComplete = true
  end)
end
for _, key in ipairs { 16, 18, 26 } do Shooter.steps[key] = OfferPickUp end

-- News for the player.
World.events[Keys.ShootingShowEvent] = function(key, ...)
  local show = Shooter.news[key]
  if show then show(...) end
end
local reload = 0   -- the latest one
Shooter.news[4] = function() reload = reload + 1 end   -- it is broken off
Shooter.news[5] = function(seconds)
  if seconds <= 0 then return end
  reload = reload + 1
  local own = reload
  Game.After(seconds, function()
    local level = game.ShootGameManager.InstanceIfAlive()
    if own == reload and level then level:FinishFillingBullets() end
  end)
end
Shooter.news[9] = function(kind, seconds)   -- lost
  Game.After(seconds, function()
    local level = game.ShootGameManager.InstanceIfAlive()
    if level then level:EndLevel() end
  end)
end
