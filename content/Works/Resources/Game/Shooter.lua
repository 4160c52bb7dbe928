-- The shooting game: the road into a level and out of it, and what the heroes take along. What the player sees there
-- stands in `ShooterScreen`, what a level's script says in `ShooterScript`, and his gifts in `ShooterGifts`.
local Keys, game = Client.LuaEventKey, Client.Vorn.ShootingGame

-- Levels are known by their id, or by the name under which the rules have put one among them. A number that is no id counts
-- the levels.
local function Find(level)
  for _, record in ipairs(Shooter.levels) do
    if record.id == level then return record end
  end
  return Shooter.levels[level]
end

-- Enters a level. ready() is called when it can be played, and back() when it has gone. Heroes who have been in one
-- before go on with their `run`. Shooter.left() hears of the end of every level.
function Shooter.Enter(level, ready, run, back)
  if not Find(level) then error("Shooter.levels has no level " .. tostring(level), 2) end
  if not World.wasReady then error("the game hasn't begun yet: wait until World.ready", 2) end
  Shooter.ready, Shooter.run, Shooter.back = ready, run, back
  World.Close()
  World.Travel("scenes/shooter", function()
    World.ShowSquare(false)
    Client.BigWorldManager.Instance:ChangeSceneManager(Client.ESceneType.Shoot)
    Shooter.Load(level)
  end)
end
-- Loads a level: the first one, or the next once the last has gone.
function Shooter.Load(level)
  Shooter.run = Shooter.run or { wins = 0, gifts = {}, heroes = {} }
  local run, record = Shooter.run, {}
  for key, value in pairs(Find(level)) do record[key] = value end
  for i, hero in ipairs(record.heroIdList or {}) do
    run.heroes[i] = run.heroes[i] or { heroid = hero, hero_lv = 1, hp = 10000, exp = 0 }
  end
  record.shootMazeHeroStatuses, record.shootMazeBuffList = run.heroes, run.gifts
  record.shootWinTimes, record.power = run.wins, run.power or record.power
  game.ShootGameManager.Instance:LoadMapInfo(record)   -- which also tells what is wrong in the record
  Shooter.own = record.heroSkillIdList and record.heroSkillIdList[1] or {}
  if #Shooter.own == 0 and record.heroIdList then   -- a hero without given skills has the one that he brings himself
    Shooter.own = { GetRoleBaseHeroNatvInfo(record.heroIdList[1]).activeSkillId }
  end
end

-- Like Game.After, but in the time of this level, which stands still while it is paused.
function Shooter.After(seconds, action)
  local level = game.ShootGameManager.Instance
  local due = level.LevelTime + seconds
  Client.TaskManager.CreateTask(function()
    while not Client.IsNull(level) and level.LevelTime < due do Game.Frames(1) end
    if not Client.IsNull(level) and not level.IsOver then action() end
  end)
end

-- Pauses a level while the player is asked something. The answered function lets it go on.
function Shooter.Halt(level)
  level:ControlReleaseSkill(true)   -- meanwhile no skill can be aimed
  level:PauseLevel()
  return function()
    if Client.IsNull(level) then return end
    level:ResumeLevel()
    level:ControlReleaseSkill(false)
  end
end

-- Sparks of all colours fly up from the player's hero, wherever he goes.
local function Cheer(level)
  Client.TaskManager.CreateTask(function()
    local hero = level:GetPlayer().transform
    local sparks = Game.Show("models/effects/cheer", hero:position())
    while not Client.IsNull(level) and not level.IsOver do
      sparks.Root:setPosition(hero:position())
      Game.Frames(1)
    end
    sparks:Destroy()
  end)
end

-- Ends a level that is decided. Before it goes the player reads how it ended, and what he has won. Enemies who are left
-- fall with the last one.
function Shooter.Decide(isWon, title)
  if Shooter.isWon ~= nil then return end   -- who falls after his victory has won all the same
  local level = game.ShootGameManager.Instance
  if isWon then Cheer(level) end
  Shooter.Title(title)
  Shooter.isWon, Shooter.offer = isWon, {}   -- an empty offer: no gift comes any more, not even for who leaves at once
  Shooter.ShowResult(isWon)
  for _, enemy in ipairs(isWon and game.CharacterManager.Instance.enemysChars or {}) do enemy:Kill(true, false) end
  Game.After(4, function()
    if game.ShootGameManager.InstanceIfAlive() == level then Shooter.End(isWon) end
  end)
end

-- The power with which the heroes enter the next level. Between levels they rest, and gather some.
function Shooter.KeptPower()
  return math.max(game.ShootGameManager.Instance:GetCurPowerPoint(), 50)
end

-- Ends a level. Heroes who have won go on with all they have, and whoever has lost begins anew.
function Shooter.End(isWon)
  local level, run = game.ShootGameManager.Instance, Shooter.run
  if level.IsOver then return end   -- only the first end counts
  Shooter.run = nil
  if isWon and run then
    Shooter.run = { wins = run.wins + 1, gifts = run.gifts, offers = run.offers, heroes = {} }
    Shooter.run.power = Shooter.KeptPower()
    for i, hero in ipairs(level:GetHeroStatuses() or {}) do
      hero.hp = math.max(hero.hp, 7000)   -- between levels heroes rest, and the fallen get up again
      Shooter.run.heroes[i] = hero
    end
  end
  World.news = isWon and "The level is won" or "The level is lost"
  if Shooter.ended then Shooter.ended(isWon) end
  level:EndLevel()
end

-- The client tells that the level has gone. Whoever wants another one asks for it from the next frame on.
World.events[Keys.ShootExitEvent] = function()
  Shooter.Clear()
  local way = World.way
  UIManager.Curtain(true)   -- the curtain is down until the next place is there
  Game.After(0, function()
    if Shooter.back then Shooter.back() end
    if Shooter.left then Shooter.left() end
    if World.way == way then World.Open() end   -- nobody has led the player elsewhere
  end)
end
