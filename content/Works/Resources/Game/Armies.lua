-- Armies on the world map. The client shows them and tells where the player drags his own. Here they go there, and
-- fight what they were dragged onto.
Armies = Armies or {
  speed = 5,               -- units that an army walks in a second
  orders = {},             -- what each army was told last
  goals = {},              -- where each army goes, or has stopped
  enemies = {},            -- whom armies and castles fight
  errands = {},            -- for what the player has sent each army: the event that told it, and its goal
  plates = {},
  lines = {},              -- the ways and beginnings of the player's marches, which lines show
  lastFromCastle = 3000,   -- uid of the latest troops from a castle
  atHome = 240,            -- the player's men who wait in his city
  waiting = {},            -- the player's armies while he is elsewhere
}
local firstFromCastle = 3001

local Vec2, Vec3, Keys = Client.engine.Vec2, Client.engine.Vec3, Client.LuaEventKey
local function Map() return Client.BigWorldManager.Instance end
local marchLine = Client.MarchLineType.SelfMarchLine

-- A line shows the player where his army goes. From high up it is wider.
local function Width() return math.max(1, Client.CameraManager.Instance:GetCurCameraHeight() / 40) end
local function DrawLine(uid, line)
  local passed = Client.engine.Time.now() - line.begin
  Map():DrawPath(uid, line.way, 0, marchLine, Client.LineArrowType.None, Width(), Armies.speed, false, passed)
end
local function HideLine(uid)
  Armies.lines[uid] = nil
  Map():ClearPath(uid, marchLine)
end

-- Sends an army to a place, away from any fight. arrive(), if given, is called there, unless another order comes first.
function Armies.March(uid, goal, arrive)
  local map, order = Map(), {}
  local here = map:GetArmyPos(uid)
  local way = Ways.Find(here, goal)
  local seconds = Ways.Length(way) / Armies.speed
  Armies.orders[uid], Armies.goals[uid] = order, goal
  Armies.EndFight(uid)
  map:MoveArmy(uid, way, Armies.speed, NetSystem.GetServerTime(), seconds * 1000)
  local army = Client.ArmManager.Instance:GetArmy(uid)
  if army and army.IsMyself and seconds > 0 then
    Armies.lines[uid] = { way = way, begin = Client.engine.Time.now() }
    DrawLine(uid, Armies.lines[uid])
    local isFar = seconds >= 90
    if seconds >= 10 then
      Game.Say("Your men will be there in %.0f %s", isFar and seconds / 60 or seconds, isFar and "minutes" or "seconds")
    end
  end
  Game.After(seconds, function()
    if Armies.orders[uid] ~= order then return end
    HideLine(uid)
    if arrive then arrive() end
  end)
end

function Armies.Fight(uid, isArmy, enemy, isEnemyArmy)
  Armies.enemies[uid] = enemy
  Map():SpwanFight(uid, isArmy, enemy, isEnemyArmy)
  if not isArmy then   -- archers shoot back: from a city's keep, or from the midst of any other place
    local fights, archer, castle = Client.FightManager.Instance, 1, Castles.Get(uid)
    local city = castle and castle:GetCityBuilder()
    local from = city and city.mainBuilding and "" or "castle_" .. uid
    local one = { hangName = from, turnName = "", turnAxis = "", targetUid = 0 }
    fights:SetCityEffectData(uid, { one, one, one })
    fights:PlayCityEffect(uid, true, archer, uid)
  end
end

local function AttackerOf(uid)
  for unit, enemy in pairs(Armies.enemies) do
    if enemy == uid then return unit end
  end
end

-- Ends the fight of an army or castle, and those of whoever fights it. They turn to the next one who strikes them.
function Armies.EndFight(uid)
  local left, map = {}, Map()
  for unit, enemy in pairs(Armies.enemies) do
    if unit == uid or enemy == uid then
      Armies.enemies[unit] = nil
      map:DeleteFight(unit)
      if unit ~= uid then table.insert(left, unit) end
    end
  end
  for _, unit in ipairs(left) do
    local other = AttackerOf(unit)
    if other then Armies.Fight(unit, map:IsExistArmy(unit), other, map:IsExistArmy(other)) end
  end
end

-- A castle that has gone isn't fought any more, unless the client hears of it again soon, as after a lost connection.
World.events[Keys.CastleDelFromWorld] = function(uid)
  Plates.Hide(Castles.names, uid)
  Castles.keeps[uid] = nil
  Game.After(5, function()
    if not Castles.Get(uid) then Armies.EndFight(uid) end
  end)
end

local step = 3   -- an army follows an enemy only if that has gone further

-- Where an army or castle stands; nil when it has gone.
local function PlaceOf(uid, isArmy)
  if isArmy then return Map():IsExistArmy(uid) and Map():GetArmyPos(uid) or nil end
  local castle = Castles.Get(uid) and Map():GetCastleWoldPos(uid)
  return castle and Vec2(castle.x, castle.z)
end

-- How much room an army needs, by the size of its formation.
local function RoomOf(uid)
  local army, formations = Client.ArmManager.Instance:GetArmy(uid), Client.ArmConfigManager.Instance
  if not army or army.armGroupNum == 0 then return 3 end
  return formations:GetFormatData(army.formatID[1], army.armGroupNum, army.allSoldierCount).selectOutSize + 1.5
end

-- Whether an army may stop there: no houses stand there, and other armies leave it that part of its room.
local function IsFree(place, uid, apart)
  for other, goal in pairs(Armies.goals) do
    local room = (RoomOf(uid) + RoomOf(other)) / 2
    if other ~= uid and Ways.Distance(goal, place) < apart * room and Map():IsExistArmy(other) then return false end
  end
  return not Ways.IsTaken(place)
end

-- Where an army stops that comes from a corner of its way: so far from a place, straight ahead or as near to that as is free.
local function PlaceBefore(there, away, corner, uid)
  local distance, room = Ways.Distance(corner, there), RoomOf(uid)
  if distance > 0.8 * room and distance <= away and IsFree(corner, uid, 0.9) then return corner end
  local ahead = (corner - there) * (away / math.max(distance, 0.1))
  for _, turns in ipairs { 0, 1, -1, 2, -2, 3, -3 } do
    local sin, cos = math.sin(turns * room / away), math.cos(turns * room / away)
    local place = there + Vec2(cos * ahead.x - sin * ahead.y, sin * ahead.x + cos * ahead.y)
    if IsFree(place, uid, 0.9) and Map():IsPosCanReach(corner, place) then return place end
  end
  return there + ahead
end

-- Sends an army to another one or a castle, before which it stops, also when an enemy comes to meet it. arrive(), if given,
-- is called there.
function Armies.Approach(uid, other, isArmy, arrive)
  local map, there, army = Map(), PlaceOf(other, isArmy), Client.ArmManager.Instance:GetArmy(other)
  if not there then return print(("Army %d finds nobody to attack: %d isn't there"):format(uid, other)) end
  local isJoined = isArmy and army.IsMyself
  local room = (RoomOf(uid) + (isArmy and RoomOf(other) or 3)) / 2
  local way, away = Ways.Find(map:GetArmyPos(uid), there), isJoined and room or GetAttackSize(other) + room
  local goal = PlaceBefore(there, away, way[#way - 1], uid)
  Armies.March(uid, goal)
  local order = Armies.orders[uid]
  Client.TaskManager.CreateTask(function()
    while Armies.orders[uid] == order and map:IsExistArmy(uid) do
      local now, place = PlaceOf(other, isArmy), map:GetArmyPos(uid)
      if not now then return end                             -- the goal has fallen meanwhile
      local comes = not isJoined and Ways.Distance(there, now) > 0.1
      local isThere, meets = Ways.Distance(place, goal) < 0.1, comes and Ways.Distance(place, now) < away
      if isThere and Ways.Distance(place, now) > away + step then
        return Armies.Approach(uid, other, isArmy, arrive)   -- the goal has marched on
      elseif isThere or meets then
        Armies.Halt(uid)
        return arrive and arrive()
      end
      Game.Frames(1)
    end
  end)
end

function Armies.Halt(uid)
  local here = Map():GetArmyPos(uid)
  Armies.orders[uid], Armies.goals[uid] = nil, here
  HideLine(uid)
  Map():StopArmy(uid, here, 0)
end

-- Lets an army attack an army or castle, until one of them marches away or is removed. An enemy that is met on its
-- march goes no further.
function Armies.Attack(uid, enemy, isArmy)
  Armies.Approach(uid, enemy, isArmy, function()
    if isArmy and not Map():IsInFight(enemy) then Armies.Halt(enemy) end
    Armies.Fight(uid, true, enemy, isArmy)
    Armies.Fight(enemy, isArmy, uid, true)
    if not isArmy then Sieges.Begin(uid, enemy) end
  end)
end

-- The soldiers that stand for an army's men now.
function Armies.Soldiers(uid)
  local view, all = Client.ArmManager.Instance:GetRArmy(uid), {}
  for _, group in ipairs(view and view:GetArmGroup() or {}) do
    for _, soldier in ipairs(group:GetSoldier()) do table.insert(all, soldier) end
  end
  return all
end

function Armies.Remove(uid)
  Armies.orders[uid], Armies.goals[uid] = nil, nil
  Armies.EndFight(uid)
  Armies.HidePlate(uid)
  HideLine(uid)
  Map():DeleteArmy(uid, false)
end

-- Hangs an army's plate over the soldiers' heads, below the swords of a fight, and higher over an army of several
-- groups. From afar a flag stands for the men of a player, with their number below it, and monsters can't be seen.
local function Hang(uid, plate)
  local all, follows = Client.ArmManager.Instance, Client.UpdateHUDScreenPosGroup
  local army = all:GetArmy(uid)
  local flags, _, unseen = GetArmLodChangeLevel()
  local isMonster = army and army.AType == Client.ArmType.MONSTER
  local isFlag = World.band >= flags and not isMonster
  plate.isUnseen = isMonster and World.band >= unseen
  plate.model.Root.pivot = Vec2(0.5, isFlag and 1 or 0.5)
  -- The place is the same before the men have come.
  local above = isFlag and Vec3() or Vec3(0, 1.8, army and army.armGroupNum > 1 and 2 or 0)
  plate.group:Clear()
  plate.group:AddTrackPos(follows.PosType.anchPos, { plate.model.Root }, above)
  plate.group:SetHUDVisible(true)
  Armies.Count(uid, Map():GetArmBloodPresent(uid).y)
end
function Armies.ChangeHeight()
  for uid, plate in pairs(Armies.plates) do
    if plate.group then Hang(uid, plate) end
  end
  for uid, line in pairs(Armies.lines) do DrawLine(uid, line) end
end

-- A plate over each army in view tells how many men it has.
function Armies.ShowPlate(uid)
  Plates.Show(Armies.plates, uid, "ArmyPlate", Client.UpdateHUDScreenPosGroup.HudType.arm, function(plate)
    Hang(uid, plate)
    while Armies.plates[uid] == plate do   -- the client only tells of losses, not of men who have come
      Armies.Count(uid, Map():GetArmBloodPresent(uid).y)
      Game.Seconds(1)
    end
  end)
end

function Armies.Count(uid, men)
  local plate = Armies.plates[uid]
  if not plate or not plate.text then return end
  plate.text.text = men > 0 and string.format("%.0f", men) or ""
  plate.model.Root:object():setActive(men > 0 and not plate.isUnseen)
end

function Armies.HidePlate(uid) Plates.Hide(Armies.plates, uid) end

local function IsFar() return World.band >= GetArmLodChangeLevel() end   -- flags stand for armies, and fingers don't meet these
-- The army whose number a finger touches, or its flag, which stands on the number.
function Armies.Under(finger, isExact)
  return Plates.Under(Armies.plates, finger, IsFar() and Game.Spot(0, 0.1).y or 0, isExact)
end

-- Places troops that have left a castle, as many as are not lost.
local function SendOut(uid, place, men, lost)
  local group = 1
  Map():SpwanArmyByFormat(uid, group, men, lost, Client.ArmType.HUMEN, place, true, Vec2(1, 0), false)
end

-- Forgets all armies, since the world ends. Those from the player's castles stand there again when he comes back, and go
-- on with their march or fight.
function Armies.Forget()
  for uid = firstFromCastle, Armies.lastFromCastle do
    local army = Client.ArmManager.Instance:GetArmy(uid)
    local isBusy, isAlive = Armies.orders[uid] or Armies.enemies[uid], army and army.lostSoldierCount < army.allSoldierCount
    Armies.waiting[uid] = isAlive and { place = Map():GetArmyPos(uid), men = army.allSoldierCount, lost = army.lostSoldierCount,
      errand = isBusy and Armies.errands[uid] } or nil
  end
  for uid in pairs(Armies.plates) do Armies.HidePlate(uid) end
  Armies.orders, Armies.goals, Armies.enemies, Armies.lines = {}, {}, {}, {}
end
function Armies.Return()
  local all = Armies.waiting
  Armies.waiting = {}
  for uid, army in pairs(all) do SendOut(uid, Vec3(army.place.x, 0, army.place.y), army.men, army.lost) end
  for uid, army in pairs(all) do
    local errand = army.errand
    local castle = errand and Castles.known[errand.goal]
    if castle then Castles.Show(Vec2(castle.place.x, castle.place.z), Vec2(1, 1)) end   -- it may be out of view
    if errand then World.events[errand.event](uid, errand.goal) end
  end
end

-- In place of those who have fallen others grow up at home, one each second. The next troops are as many as these, and
-- whom the market arms.
local city, company, fewest, since = 240, 60, 10, 0
local function MenOf(uid)
  local army = Client.ArmManager.Instance:GetArmy(uid)
  return army and army.allSoldierCount - army.lostSoldierCount or 0
end
function Armies.GrowUp(seconds)
  since = since + seconds
  if since < 1 then return end
  local alive = Armies.atHome
  for uid = firstFromCastle, Armies.lastFromCastle do alive = alive + MenOf(uid) end
  if alive < city then Armies.atHome = Armies.atHome + 1 end
  since = 0
end
function Armies.Ready()   -- none when too few are left
  local men = math.min(Armies.atHome, company) + Market.recruits
  return men >= fewest and men or 0
end

-- Troops that were dragged out of a castle leave it as a new army, on the side of their goal.
local function Leave(castle, place)
  local men, gate = Armies.Ready(), Ways.Find(PlaceOf(castle, false), Ways.Beside(place))[1]
  Armies.atHome = Armies.atHome - men + Market.Recruit()
  Armies.lastFromCastle = Armies.lastFromCastle + 1
  SendOut(Armies.lastFromCastle, Vec3(gate.x, 0, gate.y), men, 0)
  return Armies.lastFromCastle
end

-- Hears of an army or of troops that were dropped on a goal, and gives the army its order. placeOf(goal, uid) answers where
-- the goal is, or nothing when they stay.
local function Hear(event, placeOf, order)
  World.events[event] = function(uid, goal)
    local place = placeOf(goal, uid)
    if not place then return end
    local army = Castles.Get(uid) and Leave(uid, place) or uid
    Armies.errands[army] = { event = event, goal = goal }
    order(army, goal)
  end
end
Hear(Keys.ReleaseOnTerrain, function(place, uid)
  local here = PlaceOf(uid, Map():IsExistArmy(uid))
  if not here or Map():IsPosCanReach(here, place) then return place end
  Game.Say("No way leads there")
end, function(army, place)
  local other = IsFar() and Armies.Under(Map():ConvertWorldPosToScreenPos(Vec3(place.x, 0, place.y)))
  if other == army then return end
  if other then return World.events[Keys.ReleaseOnArmy](army, other) end
  place = Ways.Beside(place)
  Armies.March(army, IsFree(place, army, 0.5) and place or PlaceBefore(place, RoomOf(army), Map():GetArmyPos(army), army))
end)
Hear(Keys.ReleaseOnArmy, function(uid) return PlaceOf(uid, true) end, function(army, other)
  local target = Client.ArmManager.Instance:GetArmy(other)
  Armies[target and target.IsMyself and "Approach" or "Attack"](army, other, true)   -- the player's own armies are joined
end)
Hear(Keys.ReleaseOnCastle, function(uid) return PlaceOf(uid, false) end, function(army, castle)
  local known = Castles.known[castle]
  if known and known.owner and known.owner.finds then return Sieges.Search(army, castle) end
  local isOwn = Castles.Get(castle).IsSelf
  if known and not known.men and not isOwn then return Sieges.Visit(army, castle) end
  if not isOwn then return Armies.Attack(army, castle, false) end
  Armies.Approach(army, castle, false, function()
    Armies.atHome = Armies.atHome + MenOf(army)
    Armies.Remove(army)
    Game.Say("Your men are at home again")
  end)
end)

-- While the player drags an army, a line shows the way to the finger, or to whom he points at, who wears a ring. The line
-- has a number of its own, since the army may be on another march.
local drags = {}   -- the latest drag of each army and castle whose line shows
local function DrawWay(uid, goal)
  local from, finger = PlaceOf(uid, Map():IsExistArmy(uid)), Map():GetTouchWorldPos()
  if not from then return Armies.HideWay(uid) end
  local place = goal or Vec2(finger.x, finger.z)
  if place == Vec2() then return end   -- the finger is beside the ground
  local isAtHome = Castles.Get(uid) and Ways.Distance(from, place) < Ways.walls
  if isAtHome then return Map():ClearPath(-uid, marchLine) end   -- the line would cover the city
  Map():DrawPath(-uid, Ways.Find(from, place), 0, marchLine, Client.LineArrowType.GreenArrow, Width(), 0, false, 0)
end
World.events[Keys.DragLegionToPos] = function(uid, place, target)
  local drag, goal = drags[uid], target and place
  if drag and not drag.isOver then drag.goal = goal return end
  drag = { goal = goal }
  drags[uid] = drag
  Client.TaskManager.CreateTask(function()
    while World.ready and drags[uid] == drag and not drag.isOver do
      DrawWay(uid, drag.goal)
      Game.Frames(1)
    end
  end)
end
function Armies.HideWay(uid)
  drags[uid] = nil
  Map():ClearPath(-uid, marchLine)
end
-- Hides the line of a drag that has ended, but only once the line of the march has faded in, and unless the next drag
-- draws it.
function Armies.LeaveWay(uid)
  local drag = drags[uid]
  if not drag then return end
  drag.isOver = true
  Game.After(0.6, function()
    if World.ready and drags[uid] == drag then Armies.HideWay(uid) end
  end)
end
World.events[Keys.CancelDragLegion] = Armies.HideWay
World.events[Keys.ReleaseSelfLegion] = Armies.LeaveWay   -- the finger may have lifted anywhere
World.events[Keys.TapHeroArmy] = function(uid, isHeld)   -- a finger that was lost on the way never releases the army
  if not isHeld then Armies.HideWay(uid) end
end

function Armies.Mark(uid)   -- a green ring round the player's own men, a red one round others
  local army, kinds = Client.ArmManager.Instance:GetArmy(uid), Client.SelectType
  local kind = army and army.IsMyself and kinds.ArmSelect or kinds.AttackArm
  Map():ShowSlelectEffect(uid, kind, "models/prefabs/mark_army", 1)
end
function Armies.HideMark() Map():CloseSlelectEffect() end
local function Greet(uid)
  local army, men = Client.ArmManager.Instance:GetArmy(uid), Map():GetArmBloodPresent(uid).y
  Armies.Mark(uid)
  if army and army.IsMyself then
    Game.Say("%.0f men of yours. Drag them to a place, or onto whom they shall fight", men)
  else
    Game.Say("%.0f men who don't obey you. Drag an army onto them to attack", men)
  end
end
World.events[Keys.ClickArmy] = function(uid)
  if not IsFar() then return Greet(uid) end
  Client.TaskManager.CreateTask(function()   -- leads the player to the army whose flag he has tapped
    local place = Map():GetArmyPos(uid)
    World.Fly(Vec3(place.x, 0, place.y), 40, 1)
    if not World.ready or not Map():IsExistArmy(uid) then return end
    Map():MoveCameraToLegionNodeObject(uid, 1, 0)   -- it may march on
    Greet(uid)
  end)
end
-- A finger that lands on the number or the flag of an army of the player holds the army.
World.events[Keys.PressOnWorld] = function(isWorld)   -- nil in a card battle
  local met = Client.BigWorldInputManager.Instance.pressActor
  if not isWorld or met and Client.Is(met, Client.LArm) then return end
  local uid = Armies.Under(Client.UInput.Instance.TapPosition, met ~= nil)
  local army = uid and Client.ArmManager.Instance:GetArmy(uid)
  if army and army.IsMyself then Map():UIDragLegionToTerrian(uid) end
end
World.events[Keys.ArmySelect] = function(uid, isOn) if isOn then Armies.Mark(uid) else Armies.HideMark() end end
function Armies.MarkCastle(uid, how)   -- a ring round the walls, unless the player looks into the city
  if World.band == 0 then return end
  Map():ShowSlelectEffect(uid, how, "models/prefabs/mark_castle", 2 * Castles.Radius(uid))
end
World.events[Keys.CastleSelect] = function(uid, isOn)
  if isOn then Armies.MarkCastle(uid, Client.SelectType.AttackCastle) else Armies.HideMark() end
end
World.events[Keys.ArmyStateChange] = function(uid, shows)
  if shows then Armies.ShowPlate(uid) else Armies.HidePlate(uid) end
end
World.events[Keys.ArmyHPPercentUpdate] = function(uid, share, left) Armies.Count(uid, left) end
