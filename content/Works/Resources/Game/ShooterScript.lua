-- What the rules do for the script of a level: its steps, by their numbers. Each sets `isComplete` when it is done.
local game, After, Title = Client.Vorn.ShootingGame, Shooter.After, Shooter.Title

local stepNames = {}   -- names of steps, by their numbers
for name, key in pairs(game.ShootingGameEventKey) do stepNames[key] = name end
World.events[Client.LuaEventKey.ShootingGameEvent] = function(key, node, ...)
  local step = Shooter.steps[key]
  if step then return step(node, ...) end
  if type(node) ~= "userdata" then return end
  print("Step " .. (stepNames[key] or key))   -- the sample doesn't show this step
  node.isComplete = true
end
Shooter.steps[13] = function() end   -- the client itself lets a character fade away, and then goes on

-- Shows what somebody says, for 3 seconds or until the next talk. In automatic battle the client asks for the next one.
local EndTalk
Shooter.steps[1] = function(node, id)
  if Shooter.talk then GotoNextDialog() end
  if id ~= 0 and not Shooter.talks[id] then print("Shooter.talks has no talk " .. id) end
  Shooter.talk, EndTalk = node, Title(Shooter.talks[id] or "Talk " .. id)
  After(3, function()
    if Shooter.talk == node then GotoNextDialog() end
  end)
end
function CheckIsShowDialog() return Shooter.talk ~= nil end
function GotoNextDialog()
  Shooter.talk.isComplete = true
  Shooter.talk = nil
  EndTalk()
end

-- Shows a tip, or what is known of a monster, as long as a talk. The script doesn't wait for it.
local function Tip(node, text)
  node.isComplete = true
  After(3, Title(text))
end
Shooter.steps[14] = Tip
Shooter.steps[19] = function(node, name, _, text) Tip(node, name .. ": " .. text) end

-- Shows how far something has opened, for as long as the player stays there.
local Opening
Shooter.steps[4] = function(node, kind, id, seconds)
  local Tell, steps = Title(""), 5
  Opening = Tell
  for step = 1, steps do
    local text = step < steps and string.format("Opening: %d %%", 100 * step // steps) or nil
    After(seconds * step / steps, function() Tell(text) end)
  end
  After(seconds, function() node.isComplete = true end)
end
Shooter.news[7] = function()   -- the player has turned away from what he was opening
  if Opening then Opening() end
end

-- A boss is introduced with his skills, and without the player's buttons.
local EndBoss
Shooter.steps[21] = function(_, boss, ...)
  if Shooter.talk then GotoNextDialog() end
  local skills = {}
  for _, skill in ipairs { ... } do
    if skill ~= "" then table.insert(skills, skill) end
  end
  EndBoss = Title(#skills > 0 and boss .. ": " .. table.concat(skills, ", ") or boss)
end
Shooter.steps[22] = function() EndBoss() end
Shooter.steps[23] = function(_, hasControls)
  local panel = UIManager.Root("Shooter"):object():transform()
  for i = 0, panel:childCount() - 1 do
    local part = panel:child(i):object()
    local isText = part:name():find("^news") or part:name():find("^result")
    if not isText then part:setActive(hasControls) end
  end
end

Shooter.steps[12] = function() Shooter.Decide(true, "Victory!") end

local function OfferPickUp(node)   -- offers a thing while it lies at the player's feet
  local offered = game.ShootGameManager.Instance:GetActiveEvent()
  Client.TaskManager.CreateTask(function()
    while game.ShootGameManager.InstanceIfAlive() and game.ShootGameManager.Instance:GetActiveEvent() == offered do
      Game.Frames(1)
    end
    node.isComplete = true
  end)
end
for _, key in ipairs { 16, 18, 26 } do Shooter.steps[key] = OfferPickUp end
Shooter.steps[20] = function()
  if Client.IsNull(Shooter.auto) then return end
  Shooter.auto.text = game.ShootGameManager.Instance:GetAutoBattleType() == 0 and "By hand" or "By itself"
end
