-- The shooting game: the road into a level and out of it, and what the player sees there.
Shooter = Shooter or { levels = {}, news = {}, steps = {} }

local Keys, game = Client.LuaEventKey, Client.Vorn.ShootingGame
Shooter.levels[1] = {
  id = 1, auto = true, scenePath = "models/prefabs/shoot_yard", maxTime = 180, power = 80,
  mapInfoConfigPath = "Asset/shoot_yard_layout", mapEventConfigPath = "Asset/shoot_yard_events",
  navmeshDataPath = "models/prefabs/shoot_yard_navmesh", boxcolliderPath = "models/prefabs/shoot_yard_walls",
  difficultyParam = 1, useWeaponsIdList = { 1001, 1002 }, heroIdList = { 2001, 2002 }, heroLevelList = { 1, 1 },
  heroSkillIdList = { { 100002, 100101, 100501, 101301, 102501 }, {} }, propertyIdList = {},
}
Shooter.levels[2] = {}   -- the same place with other beetles
for key, value in pairs(Shooter.levels[1]) do Shooter.levels[2][key] = value end
Shooter.levels[2].id = 2
Shooter.levels[2].mapInfoConfigPath = "Asset/shoot_burrow_layout"
Shooter.levels[2].mapEventConfigPath = "Asset/shoot_burrow_events"

-- ready() is called when the level can be played, and back() when it has gone. Heroes who have been in one before go on
-- with their `run`. Shooter.left() hears of the end of every level.
function Shooter.Enter(level, ready, run, back)
  if not Shooter.levels[level] then error("Shooter.levels has no level " .. tostring(level), 2) end
  Shooter.ready, Shooter.run, Shooter.back = ready, run, back
  World.Close()
  World.Travel("scenes/shooter", function()
    World.ShowSquare(false)
    Client.BigWorldManager.Instance:ChangeSceneManager(Client.ESceneType.Shoot)
    Shooter.Load(level)
  end)
end
-- Also the next one, once the last has gone.
function Shooter.Load(level)
  Shooter.run = Shooter.run or { wins = 0, gifts = {}, heroes = {} }
  local run, record = Shooter.run, {}
  for key, value in pairs(Shooter.levels[level]) do record[key] = value end
  for i, hero in ipairs(record.heroIdList) do
    run.heroes[i] = run.heroes[i] or { heroid = hero, hero_lv = 1, hp = 10000, exp = 0 }
  end
  record.shootMazeHeroStatuses, record.shootMazeBuffList = run.heroes, run.gifts
  record.shootWinTimes, record.power = run.wins, run.power or record.power
  Shooter.own = record.heroSkillIdList and record.heroSkillIdList[1] or {}
  if #Shooter.own == 0 then   -- then he has what he brings himself
    Shooter.own = { GetRoleBaseHeroNatvInfo(record.heroIdList[1]).activeSkillId }
  end
  game.ShootGameManager.Instance:LoadMapInfo(record)
end

-- What the fire button does, by its picture.
local deeds = { STG_BT_open = "Open", STG_BT_shiqu = "Take" }
-- On the buttons of the player's hero.
local skills = { [100002] = "Tower", [100101] = "Mine", [100501] = "Dash", [101301] = "Chain shot", [102501] = "Burst" }

World.events[Keys.ShootInitEvent] = function()
  UIManager.Open("Shooter", function(parts)
    local input = game.InputManager.Instance
    input.inputMove, input.attackButtons, input.lightSaberAttackButton = parts[1], parts[2], parts[3]
    input.attackImage = parts[12]   -- tells what the fire button does here
    input:DoStart()
    local function Tell(method)   -- unless the level has gone, and the panel is just leaving
      return function(button) if not Client.IsNull(input) then input[method](input, button) end end
    end
    parts[3].onPointerDown:Add(Tell("OnActivateLightSaberAttack"))
    parts[3].onPointerUp:Add(Tell("OnCancelLightSaberAttack"))
    Shooter.title, Shooter.titleBack = parts[4], parts[20]:object()
    Shooter.power, Shooter.experience = parts[10], parts[11]
    Shooter.life, Shooter.weapon, Shooter.task = parts[13], parts[14], parts[15]
    Shooter.auto = parts[18]
    Shooter.fire, Shooter.deed = parts[12], parts[12]:object():transform():find("label"):object():component("TextView")
    Shooter.skills = {}
    for slot = 0, 4 do
      local button, skill = parts[5 + slot], not Shooter.own or Shooter.own[slot + 1]   -- or it was entered without `Load`
      button:SetSkillData(slot)
      if skill then
        button:object():transform():find("label"):object():component("TextView").text = skills[skill] or "Skill"
        Shooter.skills[button] = button:object():component("Graphic")
      else
        button:transform():setLocalScale(Client.engine.Vec3(0, 0, 0))
      end
    end
    parts[16]:AddListener(function()   -- the other weapon
      if game.ShootGameManager.InstanceIfAlive() and game.ShootGameManager.Instance:SwitchWeapon() then Shooter.news[1]() end
    end)
    parts[19]:AddListener(function()
      if game.ShootGameManager.InstanceIfAlive() then game.ShootGameManager.Instance:ChangeAutoBattle() end
    end)
    parts[17]:AddListener(function()
      if game.ShootGameManager.InstanceIfAlive() then Shooter.End(Shooter.isWon == true) end
    end)
    game.ShootPowerManager.Instance:ChangePowerPoint(0)   -- tells the numbers once more
    game.ShootRoguelikeManager.Instance:SendInfoToLua()
    local hero = game.ShootGameManager.Instance:GetPlayer()
    game.ShootGameManager.Instance:UpdateHPShow(hero.chaId, true)
    Shooter.news[1]()
    Shooter.news[3]()
    Shooter.steps[20]()
    game.ShootGameManager.Instance:StartShootEvent()
    World.Arrive()
    if Shooter.ready then Shooter.ready() end
  end)
end

-- What a level shows. One that is left for another place tells nothing more.
function Shooter.Clear()
  ShooterBars.HideAll()
  for _, panel in ipairs { "Shooter", "Gifts" } do
    if UIManager.open[panel] then UIManager.Close(panel) end
  end
  for _, part in ipairs { "talk", "title", "titleBack", "power", "experience", "life", "weapon", "task", "auto", "offer", "skills", "fire", "deed", "isWon" } do
    Shooter[part] = nil
  end
end

-- The level has gone. Whoever wants another one asks for it from the next frame on.
World.events[Keys.ShootExitEvent] = function()
  Shooter.Clear()
  local way = World.way
  UIManager.Curtain(true)   -- until the next place is there
  Game.After(0, function()
    if Shooter.back then Shooter.back() end
    if Shooter.left then Shooter.left() end
    if World.way == way then World.Open() end   -- nobody leads elsewhere
  end)
end

local function Show(part, ...)   -- of the panel, if it is there
  if not Client.IsNull(part) then part.text = string.format(...) end
end

-- Like Game.After, but in the time of this level, which stands still while it is paused.
local function After(seconds, action)
  local level = game.ShootGameManager.Instance
  local due = level.LevelTime + seconds
  Client.TaskManager.CreateTask(function()
    while not Client.IsNull(level) and level.LevelTime < due do Game.Frames(1) end
    if not Client.IsNull(level) and not level.IsOver then action() end
  end)
end

-- Steps of a level's script. What is only shown is done at once.
World.events[Keys.ShootingGameEvent] = function(key, node, ...)
  local step = Shooter.steps[key]
  if step then return step(node, ...) end
  if type(node) == "userdata" then node.isComplete = true end
end
Shooter.steps[13] = function() end   -- the client itself lets somebody fade away, and goes on then
-- The title has room for one text. Whoever wrote it may change it until somebody else writes, and without a text he ends it.
local writes = 0
function Shooter.Title(text)
  writes = writes + 1
  local own = writes
  local function Write(next)
    if own ~= writes or Client.IsNull(Shooter.title) then return end
    Shooter.title.text = next or ""
    Shooter.titleBack:setActive(Shooter.title.text ~= "")
    if not next then writes = writes + 1 end
  end
  Write(text)
  return Write
end
-- A talk stays for 3 seconds, or until the next one. In automatic battle the client asks for that.
local talks, EndTalk = { "Beetles! There is a launcher in the yard.", "Something big is coming." }, nil
Shooter.steps[1] = function(node, id)
  if Shooter.talk then GotoNextDialog() end
  Shooter.talk, EndTalk = node, Shooter.Title(talks[id] or "")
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
-- Tips and what is known of a monster stay as long, and hold nothing up.
local function Tip(node, text)
  node.isComplete = true
  After(3, Shooter.Title(text))
end
Shooter.steps[14] = Tip
Shooter.steps[19] = function(node, name, _, text) Tip(node, name .. ": " .. text) end
local Opening
Shooter.steps[4] = function(node, kind, id, seconds)
  local Tell, steps = Shooter.Title(""), 5
  Opening = Tell
  for step = 1, steps do
    local text = step < steps and string.format("Opening: %d %%", 100 * step // steps) or nil
    After(seconds * step / steps, function() Tell(text) end)
  end
  After(seconds, function() node.isComplete = true end)
end
Shooter.news[7] = function()   -- the player has turned away. Whoever begins again gets another node
  if Opening then Opening() end
end
local EndBoss
Shooter.steps[21] = function(_, boss)
  if Shooter.talk then GotoNextDialog() end
  EndBoss = Shooter.Title(boss)
end
Shooter.steps[22] = function() EndBoss() end
Shooter.steps[23] = function(_, hasControls)   -- not while a boss is introduced
  local panel = UIManager.Root("Shooter"):object():transform()
  for i = 0, panel:childCount() - 1 do
    local part = panel:child(i):object()
    if not part:name():find("^news") then part:setActive(hasControls) end
  end
end
Shooter.steps[12] = function()
  Shooter.Title("Victory!")
  Shooter.isWon, Shooter.offer = true, {}   -- also for who leaves at once; no gift comes any more
  After(2, function() Shooter.End(true) end)
end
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
Shooter.news[9] = function(kind, seconds)   -- lost
  Shooter.Title(kind == 3 and "The time is over" or "Your heroes have fallen")
  Shooter.offer = {}   -- no gift comes any more
  local lost = game.ShootGameManager.Instance
  Game.After(math.max(seconds, 2), function()   -- the player reads it
    if game.ShootGameManager.InstanceIfAlive() == lost then Shooter.End(false) end
  end)
end
local function ShowWeapon()   -- with what is left in its magazine, if it has one
  local level = game.ShootGameManager.Instance
  local weapon = GetWeaponNatvInfo(level:GetWeaponidByIsCur(true))
  if not weapon then return end
  Show(Shooter.weapon, weapon.ammunitionNumber and "%s: %d" or "%s", weapon.name, level:GetBulletNumByIsCur(true))
end
Shooter.news[1], Shooter.news[2] = ShowWeapon, ShowWeapon
local reload = 0   -- the latest one
Shooter.news[4] = function() reload = reload + 1 end   -- it is broken off
Shooter.news[5] = function(seconds)
  if seconds <= 0 then return end
  reload = reload + 1
  local own = reload
  After(seconds, function()
    if own ~= reload then return end
    game.ShootGameManager.Instance:FinishFillingBullets()
    ShowWeapon()
  end)
end
Shooter.news[3] = function()
  local task = game.ShootGameManager.Instance:GetCurTaskInfo()
  if task then
    Show(Shooter.task, "%s: %d of %d", task.TaskInfo.desc, task.progress, task.TaskInfo.taskLimit)
  else
    Show(Shooter.task, "Defeat all enemies")
  end
end
Shooter.news[6] = function(id, kind, life, limit, height)
  if kind == 1 then return Show(Shooter.life, "Life %d of %d", life, limit) end   -- the player's hero
  ShooterBars.Show(id, life, limit, height)
end
Shooter.news[10] = function(id) ShooterBars.Hide(id) end
Shooter.news[12] = function(points) Show(Shooter.power, "Power %d", points) end
Shooter.news[18] = function(level, share) Show(Shooter.experience, "Level %d: %.0f %%", level, share * 100) end
function ShowBuffConfusion() print("The hero is confused") end
function CloseBuffConfusion() print("The hero knows his way again") end
Shooter.steps[20] = function()
  Show(Shooter.auto, game.ShootGameManager.Instance:GetAutoBattleType() == 0 and "By hand" or "By itself")
end
World.events[Keys.ShootBulletTime] = function(begins) print(begins and "Bullet time" or "Bullet time ends") end

-- The heroes leave a level that they have won with all they have. Whoever has lost begins anew.
function Shooter.End(isWon)
  local level, run = game.ShootGameManager.Instance, Shooter.run
  if level.IsOver then return end   -- the first end counts
  Shooter.run = nil
  if isWon and run then
    Shooter.run = { wins = run.wins + 1, gifts = run.gifts, power = level:GetCurPowerPoint(), heroes = {} }
    for i, hero in ipairs(level:GetHeroStatuses() or {}) do
      hero.hp = math.max(hero.hp, 2000)   -- the fallen get up again
      Shooter.run.heroes[i] = hero
    end
  end
  World.news = isWon and "The level is won" or "The level is lost"
  if Shooter.ended then Shooter.ended(isWon) end
  level:EndLevel()
end

-- Each new level of the run, and each chest, lets the player pick a gift: a weapon that fires by itself, and the next
-- time something that strengthens the hero or these weapons. A level also brings power for skills.
local names = {
  [300101] = "Blades", [300201] = "Lightning", [300701] = "Rockets",
  [301601] = "Stronger shots", [301701] = "More health", [302001] = "Shorter pauses",
}
local offers = { { 300201, 300101, 300701 }, { 302001, 301601, 301701 } }

function Shooter.Update()
  if Client.IsNull(Shooter.title) then return end
  Shooter.deed.text = deeds[Shooter.fire.spriteName] or "Fire"
  local hero = game.ShootGameManager.Instance:GetPlayer()
  for skill, look in pairs(Shooter.skills) do   -- faint while it cools down or is too dear
    if not Client.IsNull(look) and not (hero and hero.IsSkillIntervalCD) then look.alpha = skill:CheckCanRelease() and 1 or 0.35 end
  end
  local run = not Shooter.offer and game.ShootRoguelikeManager.InstanceIfAlive()
  local level = game.ShootGameManager.Instance
  if not run or #run.shootMazeEventList == 0 or level.IsPauseBattle then return end   -- nor while a boss is introduced
  if table.remove(run.shootMazeEventList, 1) == 1 then
    run:LevelUp()
    level:ChangePowerPoint(math.floor(20 * level:GetPlayer().property.PowerMultiple))
  end
  Shooter.offer = offers[run.CurrLevel % #offers + 1]
  if level:GetAutoBattleType() ~= 0 then return Shooter.Take(1) end
  level:ControlReleaseSkill(true)   -- nothing is aimed meanwhile
  level:PauseLevel()
  UIManager.Open("Gifts", function(parts)
    for i, gift in ipairs(Shooter.offer) do
      parts[3 + i].text = names[gift]
      parts[i]:AddListener(function()
        if not Shooter.offer then return end
        UIManager.Close("Gifts")
        level:ResumeLevel()
        level:ControlReleaseSkill(false)
        Shooter.Take(i)
      end)
    end
  end)
end

-- The last two digits of a gift tell how often the player has taken it.
function Shooter.Take(number)
  local gift, gifts = Shooter.offer[number], Shooter.run.gifts
  Shooter.offer = nil
  game.ShootRoguelikeManager.Instance:AddBuff(gift)
  for i, own in ipairs(gifts) do
    if own // 100 == gift // 100 then
      gifts[i] = own + 1
      return
    end
  end
  table.insert(gifts, gift)
end
