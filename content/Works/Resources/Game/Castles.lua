-- The castles on the world map: all that stands there and answers a tap. A server would tell of them; here they stand
-- in a table, by their uids. Game/Lands.lua adds those of the plan.
Castles = Castles or { known = {}, names = {}, keeps = {} }   -- keeps are cities whose town isn't built yet

local Keys, Vec3, follows = Client.LuaEventKey, Client.engine.Vec3, Client.UpdateHUDScreenPosGroup

local playersCity, tower = 101, 102
Castles.known[2001] = { name = "Oakenhall", what = "the city of your neighbour, who is a friend", kind = playersCity,
  place = Vec3(560, 0, 540), color = "F2EFE6", greets = "Your neighbour is glad to see your men" }
Castles.known[2002] = { name = "The old watch", what = "a tower of your neighbour", kind = tower, place = Vec3(540, 0, 556),
  model = "models/prefabs/watchtower", greets = "The guards wave from the tower" }
Castles.known[2010] = { name = "The Hungry Foxes", kind = 107, place = Vec3(425, 0, 440), model = "models/prefabs/camp",
  men = 40, coins = 20, owner = Lands.free[2] }   -- the first enemies whom the player meets
Castles.known[2011] = { name = "Heronwick", what = "a village", kind = 103, place = Vec3(474, 0, 326),
  model = "models/prefabs/village", men = 60, coins = 25, land = 140, owner = Lands.realms[2], color = Lands.realms[2].color }

function Castles.Get(uid)   -- none when the player has left the world
  local castles = Client.CastleManager.InstanceIfAlive()
  return castles and castles:GetLCastle(uid)
end

function Castles.Forget()   -- called when the world ends, and all castles with it
  for uid in pairs(Castles.names) do Plates.Hide(Castles.names, uid) end
  Castles.keeps = {}
end

-- How far from a castle's middle fingers meet it. They don't meet armies right behind it, where none stops (Ways.IsTaken).
local function Reach(uid, kind) return kind == playersCity and 3 or 0.6 * GetAttackSize(uid) + 0.9 end

-- Builds a castle, in place of one with the same uid. A player's city has its layout; what stands for any other castle
-- is one model, whose flag shows the colour.
function Castles.Build(uid, kind, place, isOwn, model, color)
  local world = Client.BigWorldManager.Instance
  if Castles.Get(uid) then world:DeleteCastle(uid) end
  Castles.keeps[uid] = nil
  local castle = world:SpawnCastle(uid, 1, place, isOwn, kind, nil, 1, 1, 0)
  castle:SetCastleBoxColliderSize(Reach(uid, kind))
  if model then castle:SetReplaceModelVisible(model, color or "FFFFFF", true, 1, 0) end
  return castle
end

local function BuildCity(layout, uid)
  City.BuildKeep(layout, uid * 1000, Castles.known[uid])
  layout:UpdateExpandCity()   -- the city shows as the camera's height wants it
  Castles.keeps[uid] = true
end

-- The town round a keep is built as soon as the player comes near: seen from above it would only keep all else waiting.
local townHeights = 5   -- the first band of heights from which no town is seen
local function BuildTown(uid)
  if not Castles.keeps[uid] or World.band >= townHeights then return end
  local castle = Castles.Get(uid)
  if castle and not castle:IsCastleInViewPort() then return end
  Castles.keeps[uid] = nil
  if not castle then return end   -- the castle has been taken away meanwhile
  local layout = castle:GetCityBuilder()
  layout.mainBuilding:preLoadHDMainBuilding()   -- until now the keep stands for a whole town
  City.Fill(layout, uid * 1000)
  layout:UpdateExpandCity()
  layout:AddModelListener(function(share)
    if share == 1 and City.isDark then City.LightDoors(true) end
  end)
end

-- How much larger than it is a castle is drawn from far above, where fingers meet it as widely. A city shows as one
-- model there, like other castles.
local function Growth(castle)
  return math.max(1, Client.CastleManager.Instance:GetCurCastleReplaceScale(castle.CastleType) / 0.8)
end
function Castles.Radius(uid)   -- how far a castle reaches, which for a city is further than shots hit it
  local castle = Castles.Get(uid)
  return (castle.CastleType == playersCity and 3.2 or 0.9 * GetAttackSize(uid)) * Growth(castle)
end
function Castles.Fit(uid)
  local known, castle = Castles.known[uid], Castles.Get(uid)
  -- From so high a model stands for the whole city: the one that the city shows from above, since only models that stand for
  -- castles grow with the camera's height.
  local isFar = World.band >= GetIntGlobalOption("lod_city_switch")
  local isNear = World.band < GetArmLodChangeLevel()   -- armies show beside the castle
  castle:SetCastleBoxColliderSize(isNear and Reach(uid, castle.CastleType) or 2.5 * Growth(castle))
  if castle.CastleType ~= playersCity or not isFar and not castle.bShowReplaceModel then return end
  castle:SetReplaceModelVisible("models/prefabs/keep_lod1", (known or Lands.realms[1]).color, isFar, 1.17, 0)
  if not isFar then castle:SetCityBuildingVisible(true) end
end

-- Hangs a castle's name below the ring round the walls, or over the houses while that is so near that the name would lie
-- behind the news. Where besiegers stand below the walls, with their number, it hangs above these. Who is still nearer, and
-- looks into a city, reads none.
local function HangName(uid, plate)
  local below = math.min(1.06 * Castles.Radius(uid), 0.145 * Client.CameraManager.Instance:GetCurCameraHeight() - 0.45)
  local map, foe = Client.BigWorldManager.Instance, Armies.enemies[uid]
  local isAbove = foe and map:IsExistArmy(foe) and map:GetArmyPos(foe).y < map:GetCastleWoldPos(uid).z
  plate.model.Root.pivot = Client.engine.Vec2(0.5, isAbove and 0 or 1)
  plate.group:Clear()
  plate.group:AddTrackPos(follows.PosType.anchPos, { plate.model.Root }, Vec3(0, 0, isAbove and 1.3 * below or -below))
  plate.group:SetHUDVisible(true)
  plate.model.Root:object():setActive(World.band > 0)
end
local function NameOf(uid)
  local known = Castles.known[uid]
  return known and known.name or not known and Castles.Get(uid).IsSelf and "Your city"
end
function Castles.Tell(uid)   -- shows the castle's name, and in a siege how many men are left
  local known, plate = Castles.known[uid], Castles.names[uid]
  if not plate or not plate.text then return end
  local isBesieged = known and known.men and Armies.enemies[uid]
  plate.text.text = isBesieged and string.format("%s: %d men", known.name, math.max(known.men, 0)) or NameOf(uid)
  HangName(uid, plate)
end
function Castles.ShowName(uid)
  if not NameOf(uid) then return end
  Castles.Fit(uid)
  Plates.Show(Castles.names, uid, "CastlePlate", follows.HudType.castle, function() Castles.Tell(uid) end)
end
function Castles.KeepNames()   -- a task that hangs the names anew while the player zooms
  local hungFrom, band
  while World.ready do
    local height = Client.CameraManager.Instance:GetCurCameraHeight()
    for uid, plate in pairs(height ~= hungFrom and Castles.names or {}) do
      if plate.group and Castles.Get(uid) then HangName(uid, plate) end
    end
    for uid in pairs(World.band ~= band and Castles.names or {}) do
      if Castles.Get(uid) then Castles.Fit(uid) end   -- by now castles are as large as they show at this height
    end
    hungFrom, band = height, World.band
    Game.Frames(1)
  end
end
function Castles.ChangeHeight()
  if World.band == 0 then Armies.HideMark() end
  -- The ring round a castle doesn't fit any more.
  for _, kind in pairs { Client.SelectType.FriendCastle, Client.SelectType.AttackCastle } do
    Client.BigWorldManager.Instance:ShowSlelectEffect(-1, kind, "", 0)
  end
  for uid, plate in pairs(Castles.names) do
    Castles.Fit(uid)
    if plate.group then HangName(uid, plate) end
  end
  for uid in pairs(Castles.keeps) do BuildTown(uid) end
end

-- Builds the castles in a part of the map, which are there from now on.
function Castles.Show(center, size)
  for uid, known in pairs(Castles.known) do
    local x, z = known.place.x - center.x, known.place.z - center.y
    local isInside = math.abs(x) < size.x / 2 and math.abs(z) < size.y / 2
    if isInside and not Castles.Get(uid) then
      local castle = Castles.Build(uid, known.kind, known.place, known.isOwn == true, known.model, known.color)
      Castles.Fit(uid)   -- what stands for a city comes before the city, which would else flash up
      if not known.model then BuildCity(castle:GetCityBuilder(), uid) end
      if castle:IsCastleInViewPort() then   -- who comes into view later is told by events
        Castles.ShowName(uid)
        BuildTown(uid)
      end
    end
  end
end

-- The list has the castles that came into view, then a 0, then those that left it.
World.events[Keys.CASTLEVISIBLE] = function(change)
  local isVisible = true
  for _, uid in ipairs(change.states) do
    if uid == 0 then
      isVisible = false
    else
      Castles.Get(uid):SetCastleVisible(isVisible)
      if isVisible then
        Castles.ShowName(uid)
        BuildTown(uid)
      else
        Plates.Hide(Castles.names, uid)
      end
    end
  end
end

-- A tap on a castle tells what it is, whose, and what the player can do there.
World.events[Keys.ClickCastle] = function(_, isOwn, uid)
  local known = Castles.known[uid]
  Armies.MarkCastle(uid, Client.SelectType.FriendCastle)
  if known and known.name then
    Game.Say("%s", Lands.Describe(known))
  elseif isOwn then
    Game.Say("Your city, with %d men. Hold a finger on it, and drag troops out", Armies.atHome)
  end
end

-- A tap on a castle's name means the castle.
function Castles.TapName(finger)
  local uid = Plates.Under(Castles.names, finger, 0)
  local castle = uid and Castles.Get(uid)
  if castle then World.events[Keys.ClickCastle](castle.CastleType, castle.IsSelf, uid) end
end

-- A finger that rests on a castle for half a second may drag troops out of it, and the player hears when they are ready.
World.events[Keys.LongPressCastle] = function(uid, isPressed)
  local press = isPressed and {}
  Castles.press = press
  if not press then
    Armies.HideMark()
    return Armies.LeaveWay(uid)
  end
  Game.After(0.5, function()
    local castle = Castles.press == press and Castles.Get(uid)
    if not castle then return end
    local men = Armies.Ready()
    if castle.IsSelf and men == 0 then return Game.Say("Too few men are at home. Call an army back, or arm more at the market") end
    Client.BigWorldManager.Instance:SetLongResult(uid, true)
    if not castle.IsSelf then return end
    Armies.MarkCastle(uid, Client.SelectType.FriendCastle)
    Game.Say("%d men are ready. Drag them to where they shall go", men)
  end)
end
