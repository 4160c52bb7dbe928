-- Makes castles and territories of the plan of the lands.
local side = 120   -- units of the map for each sign of the plan
local player = Lands.realms[1]

local function Words(text)
  local all = {}
  for word in text:gmatch("%S+") do all[#all + 1] = word end
  return all
end

-- The realm or kind of place for which each sign of the plan stands. Only realms have capitals. It takes
-- its names from two lists of words in turn.
local owners = {}
for _, all in ipairs { Lands.realms, Lands.free } do
  for _, owner in ipairs(all) do
    owner.begins, owner.ends, owner.count = Words(owner.first), Words(owner.last), 0
    owners[owner.sign] = owner
    if owner.ruler then owners[owner.sign:upper()] = owner end
  end
end

local function NameNext(owner)
  local number = owner.count
  owner.count = number + 1
  local begins, ends = owner.begins[number % #owner.begins + 1], owner.ends[number % #owner.ends + 1]
  return owner.ruler and begins .. ends or "The " .. begins .. " " .. ends
end

local function PlaceIn(column, row)
  local room = Lands.besideRoad[4 - row % 4][column % 4 + 1] or { side / 2, side / 2 }
  return Client.engine.Vec3(column * side + room[1], 0, row * side + room[2])
end

local function Lay()
  for line, signs in ipairs(Lands.plan) do
    local row = #Lands.plan - line
    for column = 0, #signs - 1 do
      local sign = signs:sub(column + 1, column + 1)
      local owner = owners[sign]
      if owner then
        local name, isCapital = NameNext(owner), sign ~= owner.sign
        local kind = not owner.ruler and owner or isCapital and Lands.capital or Lands.places[owner.count % #Lands.places + 1]
        Castles.known[10000 + row * 100 + column] = {
          name = name, what = kind.what, owner = owner, men = owner ~= player and kind.men or nil, coins = kind.coins,
          land = kind.land, kind = kind.kind, place = PlaceIn(column, row), isOwn = owner == player,
          model = kind.model and "models/prefabs/" .. kind.model, color = owner.color,
        }
        if isCapital then   -- the name of a realm lies at its capital, to be read from high up
          local place = PlaceIn(column, row)
          local area = { name = owner.name:gsub("^the", "The"), place = Client.engine.Vec2(place.x, place.z + 25) }
          table.insert(GlobalConfig.areas, area)
        end
      end
    end
  end
end
Game.CheckPlan("Define/Lands", Lands.plan, function(sign) return owners[sign] or sign:find("[+. ]") end,
  "take the sign of a realm, as a capital letter for its capital, or that of a free place")
if not Lands.isLaid then Lay() end
Lands.isLaid = true

-- Describes a place in one line: "Frostgard, a village of Jarl Brannoc with 40 men. Drag an army onto it to attack".
function Lands.Describe(castle)
  local owner, name = castle.owner, castle.name
  if not owner then return string.format("%s, %s", name, castle.what) end
  if not owner.ruler then return string.format("%s. %s", name, owner.tells) end
  if owner == player then return string.format("%s, %s of yours. Hold a finger on it, and drag troops out", name, castle.what) end
  return string.format("%s, %s of %s with %d men. Drag an army onto it to attack", name, castle.what, owner.ruler, castle.men)
end

-- The colours of the realms, and three for land that is only being claimed.
local function Colors()
  local colors = {}
  for number, realm in ipairs(Lands.realms) do colors[number] = realm.color end
  for _, color in ipairs { "9A9A9A", "6CBF4B", "D2453F" } do colors[#colors + 1] = color end
  for number, color in ipairs(colors) do colors[number] = Client.UIHelper.HexToColor(color) end
  return colors
end

-- A place's claim on the land around it. A cell that several places want goes to the lowest version: the largest place.
local function Claim(number, place, size)
  local cell = GlobalConfig.GetTerritorySize()
  return {
    unionUid = number, colorIndex = number - 1, version = 1000 - size, isStarter = true, size = size // cell,
    centerX = place.x // cell, centerZ = place.z // cell,
  }
end

-- Shares the land out whenever the world opens. The player has some as soon as he has a city.
function Lands.Open()
  local land, claims, numbers = Client.TerritoryManager.Instance, {}, {}
  for number, realm in ipairs(Lands.realms) do numbers[realm] = number end
  for _, castle in pairs(Castles.known) do
    local number = numbers[castle.owner]
    if number and (castle.owner ~= player or Lands.home) then claims[#claims + 1] = Claim(number, castle.place, castle.land) end
  end
  if Lands.home then claims[#claims + 1] = Claim(1, Lands.home, Lands.capital.land) end
  land:InitData(Colors())
  land:ClearData()   -- forgets the player's realm, too
  land:SetPlayerData(1, 1)
  land:InitBlocks(claims, {})
end
function Lands.Settle(home)
  Lands.home = home
  Lands.Open()
end

-- Gives a place that has fallen to the player. Raiders leave nothing behind.
function Lands.Take(uid)
  local castle = Castles.known[uid]
  local coins = castle.coins or 0
  Market.Earn(coins)
  if not castle.owner.ruler then
    Castles.known[uid] = nil
    Plates.Hide(Castles.names, uid)
    Client.TaskManager.CreateTask(function()   -- their camp goes within a cloud of dust
      local dust = Game.Show("models/effects/collapse", castle.place + Client.engine.Vec3(0, 1, 0))
      Game.Seconds(0.6)
      if not World.IsLeft() then Client.BigWorldManager.Instance:DeleteCastle(uid) end
      Game.Seconds(2)
      dust:Destroy()
    end)
    return Game.Say("%s are beaten, and have left %d coins", castle.name, coins)
  end
  castle.owner, castle.color, castle.men, castle.isOwn = player, player.color, nil, true
  local place = Castles.Get(uid)
  place.IsSelf = true
  if castle.model then
    place:SetReplaceModelVisible(castle.model, castle.color, true, 1, 0)
  else
    City.RaiseFlag(place:GetCityBuilder(), castle)
    Castles.Fit(uid)
  end
  Client.TerritoryManager.Instance:InitBlocks({ Claim(1, castle.place, castle.land) }, {})
  Game.Say("%s is yours, with all its land and %d coins", castle.name, coins)
end
