-- The castles on the world map. A server would tell of them; here they stand in a table, by their uids.
Castles = Castles or { known = {} }

local Keys, Vec3 = Client.LuaEventKey, Client.engine.Vec3

local playersCity, tower = 101, 102
Castles.known[2001] = { kind = playersCity, place = Vec3(560, 0, 540) }
Castles.known[2002] = { kind = tower, place = Vec3(548, 0, 552), model = "models/prefabs/watchtower" }

function Castles.Get(uid) return Client.CastleManager.Instance:GetLCastle(uid) end

-- A castle of that kind, anew. A player's city has its layout; what stands for any other is one model.
function Castles.Build(uid, kind, place, isOwn, model)
  local world = Client.BigWorldManager.Instance
  if Castles.Get(uid) then world:DeleteCastle(uid) end
  local castle = world:SpawnCastle(uid, 1, place, isOwn, kind, nil, 1, 1, 0)
  castle:SetCastleBoxColliderSize(3)   -- how far from its middle fingers meet it
  if model then castle:SetReplaceModelVisible(model, "FFFFFF", true, 1, 0) end
  return castle
end

local function BuildCity(layout, uid)
  City.Fill(layout, uid * 1000)
  layout:UpdateExpandCity()   -- it shows by the height of the camera
end

-- What a part of the map holds is there from now on.
function Castles.Show(center, size)
  for uid, known in pairs(Castles.known) do
    local x, z = known.place.x - center.x, known.place.z - center.y
    local isInside = math.abs(x) < size.x / 2 and math.abs(z) < size.y / 2
    if isInside and not Castles.Get(uid) then
      local castle = Castles.Build(uid, known.kind, known.place, false, known.model)
      if not known.model then BuildCity(castle:GetCityBuilder(), uid) end
    end
  end
end

-- They came into view, up to a 0; the others left it.
World.events[Keys.CASTLEVISIBLE] = function(change)
  local isVisible = true
  for _, uid in ipairs(change.states) do
    if uid == 0 then isVisible = false else Castles.Get(uid):SetCastleVisible(isVisible) end
  end
end

-- A finger that rests on a castle for half a second may drag troops out of it.
World.events[Keys.LongPressCastle] = function(uid, isPressed)
  local press = isPressed and {}
  Castles.press = press
  if not press then return Armies.HideWay(uid) end
  Game.After(0.5, function()
    if Castles.press == press then Client.BigWorldManager.Instance:SetLongResult(uid, true) end
  end)
end
