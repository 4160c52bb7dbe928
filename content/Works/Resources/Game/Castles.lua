-- The castles on the world map: all that stands there and answers a tap. A server would tell of them; here they stand in a
-- table, by their uids. Game/Lands.lua adds those of the plan.
Castles = Castles or { known = {}, names = {}, keeps = {} }   -- keeps are cities without their town

local Keys, Vec3, follows = Client.LuaEventKey, Client.engine.Vec3, Client.UpdateHUDScreenPosGroup

local playersCity, tower = 101, 102
Castles.known[2001] = { name = "Oakenhall", what = "the city of your neighbour, who is a friend", kind = playersCity,
  place = Vec3(560, 0, 540), color = "F2EFE6", greets = "Your neighbour is glad to see your men" }
Castles.known[2002] = { name = "The old watch", what = "a tower of your neighbour", kind = tower, place = Vec3(540, 0, 556),
  model = "models/prefabs/watchtower", greets = "The guards wave from the tower" }
Castles.known[2010] = { name = "The Hungry Foxes", kind = 107, place = Vec3(425, 0, 440), model = "models/prefabs/camp",
  men = 40, coins = 20, owner = Lands.free[2] }   -- the first enemies whom the player meets

function Castles.Get(uid)   -- none when the player has left the world
  local castles = Client.CastleManager.InstanceIfAlive()
  return castles and castles:GetLCastle(uid)
end

function Castles.Forget()   -- the world ends, and all castles with it
  for uid in pairs(Castles.names) do Plates.Hide(Castles.names, uid) end
  Castles.keeps = {}
end

-- A castle of that kind, anew. A player's city has its layout; what stands for any other is one model, whose flag shows the
-- colour.
function Castles.Build(uid, kind, place, isOwn, model, color)
  local world = Client.BigWorldManager.Instance
  if Castles.Get(uid) then world:DeleteCastle(uid) end
  Castles.keeps[uid] = nil
  local castle = world:SpawnCastle(uid, 1, place, isOwn, kind, nil, 1, 1, 0)
  castle:SetCastleBoxColliderSize(3)   -- how far from its middle fingers meet it
  if model then castle:SetReplaceModelVisible(model, color or "FFFFFF", true, 1, 0) end
  return castle
end

local function BuildCity(layout, uid)
  City.BuildKeep(layout, uid * 1000, Castles.known[uid])
  layout:UpdateExpandCity()   -- it shows by the height of the camera
  Castles.keeps[uid] = true
end

-- The town round a keep is built as soon as the player comes near: seen from above it would only keep all else waiting.
local townHeights = 5   -- the first of the bands that are too high
local function BuildTown(uid)
  if not Castles.keeps[uid] or World.band >= townHeights then return end
  local castle = Castles.Get(uid)
  if castle and not castle:IsCastleInViewPort() then return end
  Castles.keeps[uid] = nil
  if not castle then return end   -- it has been taken away meanwhile
  local layout = castle:GetCityBuilder()
  layout.mainBuilding:preLoadHDMainBuilding()   -- so far it shows as a town itself
  City.Fill(layout, uid * 1000)
  layout:UpdateExpandCity()
end

-- From far above, places are drawn larger than they are, and fingers meet them as widely. A city shows as a model like theirs.
local function Growth(castle)
  return math.max(1, Client.CastleManager.Instance:GetCurCastleReplaceScale(castle.CastleType) / 0.8)
end
function Castles.Radius(uid)   -- a city is wider than what shots hit
  local castle = Castles.Get(uid)
  return (castle.CastleType == playersCity and 3.2 or 0.9 * GetAttackSize(uid)) * Growth(castle)
end
function Castles.Fit(uid)
  local known, castle = Castles.known[uid], Castles.Get(uid)
  local isFar = World.band >= GetIntGlobalOption("lod_city_switch")
  castle:SetCastleBoxColliderSize(World.band < GetArmLodChangeLevel() and 3 or 2.5 * Growth(castle))   -- beside it stand armies
  if castle.CastleType ~= playersCity or not isFar and not castle.bShowReplaceModel then return end
  -- Its own model of that height, and as large: only what stands for a castle grows with the camera's height.
  castle:SetReplaceModelVisible("models/prefabs/keep_lod1", (known or Lands.realms[1]).color, isFar, 1.17, 0)
  if not isFar then castle:SetCityBuildingVisible(true) end
end

-- The name hangs below the ring round the walls. Who is so near that he looks into a city reads none.
local function HangName(uid, plate)
  plate.group:Clear()
  plate.group:AddTrackPos(follows.PosType.anchPos, { plate.model.Root }, Vec3(0, 0, -1.06 * Castles.Radius(uid)))
  plate.group:SetHUDVisible(true)
  plate.model.Root:object():setActive(World.band > 0)
end
local function NameOf(uid)
  local known = Castles.known[uid]
  return known and known.name or not known and Castles.Get(uid).IsSelf and "Your city"
end
function Castles.Tell(uid)   -- its name, and in a siege who is left
  local known, plate = Castles.known[uid], Castles.names[uid]
  if not plate or not plate.text then return end
  local isBesieged = known and known.men and Armies.enemies[uid]
  plate.text.text = isBesieged and string.format("%s: %d men", known.name, math.max(known.men, 0)) or NameOf(uid)
end
function Castles.ShowName(uid)
  if not NameOf(uid) then return end
  Castles.Fit(uid)
  Plates.Show(Castles.names, uid, "CastlePlate", follows.HudType.castle, function(plate)
    Castles.Tell(uid)
    plate.model.Root.pivot = Client.engine.Vec2(0.5, 1)
    HangName(uid, plate)
  end)
end
function Castles.ChangeHeight()
  if World.band == 0 then Armies.HideMark() end
  for _, kind in pairs { Client.SelectType.FriendCastle, Client.SelectType.AttackCastle } do   -- its ring fits no more
    Client.BigWorldManager.Instance:ShowSlelectEffect(-1, kind, "", 0)
  end
  for uid, plate in pairs(Castles.names) do
    Castles.Fit(uid)
    if plate.group then HangName(uid, plate) end
  end
  for uid in pairs(Castles.keeps) do BuildTown(uid) end
end

-- What a part of the map holds is there from now on.
function Castles.Show(center, size)
  for uid, known in pairs(Castles.known) do
    local x, z = known.place.x - center.x, known.place.z - center.y
    local isInside = math.abs(x) < size.x / 2 and math.abs(z) < size.y / 2
    if isInside and not Castles.Get(uid) then
      local castle = Castles.Build(uid, known.kind, known.place, known.isOwn == true, known.model, known.color)
      if not known.model then BuildCity(castle:GetCityBuilder(), uid) end
      if castle:IsCastleInViewPort() then   -- later events tell who comes into view
        Castles.ShowName(uid)
        BuildTown(uid)
      end
    end
  end
end

-- They came into view, up to a 0; the others left it.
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

-- A tap tells what it is, whose, and what the player can do there.
World.events[Keys.ClickCastle] = function(_, isOwn, uid)
  local known = Castles.known[uid]
  Armies.MarkCastle(uid, Client.SelectType.FriendCastle)
  if known and known.name then
    Game.Say("%s", Lands.Describe(known))
  elseif isOwn then
    Game.Say("Your city. Hold a finger on it, and drag troops out")
  end
end

-- A finger that rests on a castle for half a second may drag troops out of it.
World.events[Keys.LongPressCastle] = function(uid, isPressed)
  local press = isPressed and {}
  Castles.press = press
  if not press then return Armies.LeaveWay(uid) end
  Game.After(0.5, function()
    if Castles.press == press then Client.BigWorldManager.Instance:SetLongResult(uid, true) end
  end)
end
