-- What the player sees in a level: his buttons and numbers, a title that tells what happens, and how it has ended.
local Keys, game = Client.LuaEventKey, Client.Vorn.ShootingGame
local function Level() return game.ShootGameManager.InstanceIfAlive() end

-- The panel's texts, by the numbers that its file gives them.
local texts = { title = 4, power = 10, experience = 11, life = 13, weapon = 14, task = 15, auto = 18, result = 21 }

local function Label(button) return button:object():transform():find("label"):object():component("TextView") end

-- Fills the button of one of the hero's skills with name and price. Who holds it reads what it does.
local function ShowSkill(button, slot)
  local skill = not Shooter.own or Shooter.own[slot + 1]   -- any skill, for a level that was entered without `Load`
  button:SetSkillData(slot)
  if not skill then return button:transform():setLocalScale(Client.engine.Vec3(0, 0, 0)) end
  local text, info = Shooter.skillTexts[skill] or { "Skill" }, GetSkillNatvInfo(skill)
  Label(button).text = info and info.consume and text[1] .. "\n" .. info.consume or text[1]
  Shooter.skills[button] = button:object():component("Graphic")
  button:SetLongPressTime(0.2)
  button:AddLongPressListener(function(isHeld) Shooter.Explain(isHeld and skill) end)
end

-- Takes the other weapon in hand. The hero first ends the blow of his blade.
local switching
local function SwitchWeapon()
  local level = Level()
  if not level or switching == level then return end
  local patience = level.LevelTime + 1
  switching = level
  Client.TaskManager.CreateTask(function()
    while Level() == level and level.LevelTime < patience and not level:SwitchWeapon() do Game.Frames(1) end
    switching = nil
    if Level() == level then Shooter.news[1]() end
  end)
end

-- Ends the level for a player who wants to leave. Before it is decided that costs him his gifts, so he is asked first if
-- he has any.
local function Leave()
  local level = Level()
  if not level or UIManager.open.Question then return end
  local hasGifts = Shooter.run and #Shooter.run.gifts > 0
  if Shooter.isWon ~= nil or not hasGifts then return Shooter.End(Shooter.isWon == true) end
  local GoOn = Shooter.Halt(level)
  local function Answer(leaves)
    if not UIManager.open.Question then return end   -- another finger has answered already
    UIManager.Close("Question")
    GoOn()
    if leaves then Shooter.End(false) end
  end
  UIManager.Open("Question", function(parts)
    parts[5].text = "Give up? You lose your gifts,\nand the adventure begins anew"
    parts[3].text, parts[4].text = "Give up", "Fight on"
    parts[1]:AddListener(function() Answer(true) end)
    parts[2]:AddListener(function() Answer(false) end)
  end)
end

World.events[Keys.ShootInitEvent] = function()
  UIManager.Open("Shooter", function(parts)
    local input, level = game.InputManager.Instance, game.ShootGameManager.Instance
    input.inputMove, input.attackButtons, input.lightSaberAttackButton = parts[1], parts[2], parts[3]
    input.attackImage = parts[12]   -- this picture tells what the fire button does here
    input:DoStart()
    -- Hands a button's touch on, unless the level has gone, and the panel is just leaving.
    local function Tell(method)
      return function(button) if not Client.IsNull(input) then input[method](input, button) end end
    end
    parts[3].onPointerDown:Add(Tell("OnActivateLightSaberAttack"))
    parts[3].onPointerUp:Add(Tell("OnCancelLightSaberAttack"))
    for name, number in pairs(texts) do Shooter[name] = parts[number] end
    Shooter.titleBack, Shooter.resultBack = parts[20]:object(), parts[22]:object()
    Shooter.fire, Shooter.deed, Shooter.skills, Shooter.fallen = parts[12], Label(parts[12]), {}, 0
    for slot = 0, 4 do ShowSkill(parts[5 + slot], slot) end
    parts[16]:AddListener(SwitchWeapon)
    parts[19]:AddListener(function() if Level() then Level():ChangeAutoBattle() end end)
    parts[17]:AddListener(Leave)
    game.ShootPowerManager.Instance:ChangePowerPoint(0)   -- a change of 0 lets the client tell all numbers once more
    game.ShootRoguelikeManager.Instance:SendInfoToLua()
    level:UpdateHPShow(level:GetPlayer().chaId, true)
    Shooter.news[1]()
    Shooter.news[3]()
    Shooter.steps[20]()
    level:StartShootEvent()
    World.Arrive()
    if Shooter.ready then Shooter.ready() end
  end)
end

-- Closes what belongs to a level. One that is left for another place tells nothing more.
function Shooter.Clear()
  ShooterBars.HideAll()
  for _, panel in ipairs { "Shooter", "Gifts", "Question" } do
    if UIManager.open[panel] then UIManager.Close(panel) end
  end
  for name in pairs(texts) do Shooter[name] = nil end
  for _, name in ipairs { "titleBack", "resultBack", "fire", "deed", "skills", "fallen", "talk", "offer", "isWon", "goal" } do
    Shooter[name] = nil
  end
end

local function Show(part, ...)   -- writes into a part of the panel, if that is there
  if not Client.IsNull(part) then part.text = string.format(...) end
end

-- Writes into the title, which has room for one text. The answered function changes that until somebody else writes.
-- Without a text it ends it, a second later: so the title doesn't blink where another text follows. How the level has
-- ended is the last title.
local writes = 0
function Shooter.Title(text)
  if Shooter.isWon ~= nil then return function() end end
  writes = writes + 1
  local own, ends = writes, false
  local function Write(next)
    if ends or own ~= writes or Client.IsNull(Shooter.title) then return end
    ends = not next
    if ends then return Game.After(1, function() if own == writes then Shooter.Title("") end end) end
    Shooter.title.text = next
    Shooter.titleBack:setActive(next ~= "")
  end
  Write(text)
  return Write
end

-- Tells what a skill does, as long as the player holds its button or aims it.
local EndExplanation
function Shooter.Explain(skill)
  local text = skill and Shooter.skillTexts[skill]
  if text then
    EndExplanation = Shooter.Title(text[1] .. ": " .. text[2])
  elseif EndExplanation then
    EndExplanation()
  end
end
World.events[Keys.ShootBulletTime] = function(begins)   -- time is slow while the player aims
  local aimed
  for slot, skill in ipairs(begins and Shooter.own or {}) do
    if Level():CheckSkillIsDragingByIndex(slot - 1) then aimed = skill end
  end
  Shooter.Explain(aimed)
end

-- Shows how a level has ended: what the heroes take along, or what might help the next time.
function Shooter.ShowResult(isWon)
  if Client.IsNull(Shooter.result) then return end
  local time = Level().LevelTime
  local lines = {
    string.format("%d enemies defeated in %d:%02d minutes", Shooter.fallen, time // 60, math.floor(time % 60)) }
  if isWon and Maze.IsLast() then
    lines[2] = "The adventure is won"
  elseif isWon then
    local gifts = {}
    for _, gift in ipairs(Shooter.run and Shooter.run.gifts or {}) do
      local text = Shooter.giftTexts[gift // 100 * 100 + 1]
      if text then table.insert(gifts, text[1]) end
    end
    lines[2] = "You go on with " .. Shooter.KeptPower() .. " power"
    if #gifts > 5 then   -- more than there is room for
      lines[2] = lines[2] .. " and your " .. #gifts .. " gifts"
    elseif #gifts > 0 then
      lines[2], lines[3] = lines[2] .. " and your gifts:", table.concat(gifts, ", ")
    end
  else
    lines[2] = "Keep moving, and use your skills"
  end
  Shooter.result.text = table.concat(lines, "\n")
  Shooter.resultBack:setActive(true)
end

-- The client has news for the player, whose numbers choose a function below.
World.events[Keys.ShootingShowEvent] = function(key, ...)
  local show = Shooter.news[key]
  if show then show(...) end
end
Shooter.news[9] = function(reason)   -- the level is lost
  Shooter.Decide(false, reason == 3 and "The time is over" or "Your hero has fallen")
end
local function ShowWeapon()   -- tells the weapon, and the shots in its magazine if it has one
  local level = game.ShootGameManager.Instance
  local weapon = GetWeaponNatvInfo(level:GetWeaponidByIsCur(true))
  if not weapon then return end
  Show(Shooter.weapon, weapon.ammunitionNumber and "%s: %d" or "%s", weapon.name, level:GetBulletNumByIsCur(true))
end
Shooter.news[1], Shooter.news[2] = ShowWeapon, ShowWeapon
local reload = 0   -- counts reloads, of which the latest is valid
Shooter.news[4] = function() reload = reload + 1 end   -- a reload was broken off
Shooter.news[5] = function(seconds)
  if seconds <= 0 then return end
  reload = reload + 1
  local own = reload
  Shooter.After(seconds, function()
    if own ~= reload then return end
    game.ShootGameManager.Instance:FinishFillingBullets()
    ShowWeapon()
  end)
end
Shooter.news[3] = function()
  local task = game.ShootGameManager.Instance:GetCurTaskInfo()
  if task then
    Shooter.goal = task.TaskInfo.desc
    Show(Shooter.task, "%s: %d of %d", Shooter.goal, task.progress, task.TaskInfo.taskLimit)
  else
    Show(Shooter.task, Shooter.goal and "Done: %s" or "Defeat all enemies", Shooter.goal)
  end
end
Shooter.news[6] = function(id, kind, life, limit, height)
  if kind == 1 then return Show(Shooter.life, "Life %d of %d", life, limit) end   -- 1 is the player's hero
  ShooterBars.Show(id, life, limit, height)
end
Shooter.news[10] = function(id) ShooterBars.Hide(id) end
Shooter.news[12] = function(points) Show(Shooter.power, "Power %d", points) end
Shooter.news[18] = function(_, share) Show(Shooter.experience, "Next gift: %.0f %%", share * 100) end
Shooter.news[22] = function(count) Shooter.fallen = (Shooter.fallen or 0) + count end
local EndConfusion
function ShowBuffConfusion() EndConfusion = Shooter.Title("The hero is confused") end
function CloseBuffConfusion() EndConfusion() end

-- Called in each frame: shows what the buttons can do now.
function Shooter.ShowButtons()
  Shooter.deed.text = ({ STG_BT_open = "Open", STG_BT_shiqu = "Take" })[Shooter.fire.spriteName] or "Fire"
  local hero = game.ShootGameManager.Instance:GetPlayer()
  if hero and hero.IsSkillIntervalCD then return end   -- after each skill all others rest for a moment
  for skill, look in pairs(Shooter.skills) do   -- a button is faint while its skill cools down or is too dear
    if not Client.IsNull(look) then look.alpha = skill:CheckCanRelease() and 1 or 0.35 end
  end
end
