-- What becomes of a place that the player's army attacks or searches. A server would decide it.
Sieges = Sieges or { fire = "models/effects/burning" }

local function Map() return Client.BigWorldManager.Instance end

-- Takes some more men from an army. False when it has gone, or goes with them.
local function Lose(army, men)
  local troops = Client.ArmManager.Instance:GetArmy(army)
  if not troops then return false end
  local lost = troops.lostSoldierCount + men
  Map():UpdateArmyBlood(army, math.min(lost, troops.allSoldierCount))
  if lost < troops.allSoldierCount then return true end
  Armies.EndFight(army)
  Game.After(2, function() if World.ready then Armies.Remove(army) end end)   -- the last men fall first
  return false
end

-- Begins a siege: the place burns, and each second costs the defenders five men, and the army one for every forty who are
-- left. So a fortress wants more men than a village, or several armies. Whoever comes later finds as many as are left.
function Sieges.Begin(army, uid)
  local castle, place = Castles.known[uid], Castles.Get(uid)
  if not castle or not castle.men then return end
  place:PlayCastleEffect(Sieges.fire, 1.5)
  Client.TaskManager.CreateTask(function()
    while Armies.enemies[army] == uid and castle.men > 0 do
      Castles.Tell(uid)
      Game.Seconds(1)
      if Armies.enemies[army] ~= uid then break end   -- the army was called away
      castle.men = math.max(castle.men - 5, 0)
      if not Lose(army, math.ceil(castle.men / 40)) then
        Game.Say("Your army has fallen. %s has %d men left", castle.name, castle.men)
      end
    end
    local hasFallen = Armies.enemies[army] == uid and castle.men <= 0
    if hasFallen then Armies.EndFight(uid) end   -- also of all who have come to help
    if Castles.Get(uid) and not Armies.enemies[uid] then Castles.Get(uid):StopCastleEffect(Sieges.fire) end
    if hasFallen then Lands.Take(uid) end
    if Castles.known[uid] then Castles.Tell(uid) end
  end)
end

-- Sends an army to search a place, where its men find another thing each time.
function Sieges.Search(army, uid)
  Armies.Approach(army, uid, false, function()
    local castle = Castles.known[uid]
    local finds = castle.owner.finds
    castle.searched = (castle.searched or uid) + 1
    Game.Say("%s: your men find %s", castle.name, finds[castle.searched % #finds + 1])
  end)
end

-- Sends an army to a place that nobody defends, since friends live there.
function Sieges.Visit(army, uid)
  Armies.Approach(army, uid, false, function()
    Game.Say("%s", Castles.known[uid].greets or "The gate is open, and your men are welcome")
  end)
end
