-- A stage for the skills and buffs of the shooting game: a hero, a mate and a few enemies who only stand there, and a
-- text that tells what a skill or buff does, moment by moment. `content/samples/skills.lua` shows all of them on it.
SkillStage = SkillStage or {}

local Vec3, Quat = Client.engine.Vec3, Client.engine.Quat
local game = Client.Vorn.ShootingGame
local origin   -- where the hero stands
local hero, mate, companion, dummy, boss = 2091, 2092, 2093, 3091, 3092
local figures = {
  [hero] = { name = "hero", chaType = 1, camp = 1, subordinateId = companion },
  [mate] = { name = "mate", chaType = 2, camp = 1 },
  [companion] = { name = "companion", chaType = 8, camp = 1, cannotBeSelected = true },
  [dummy] = { name = "enemy", chaType = 5 },
  [boss] = { name = "boss", chaType = 7 },
}
for id, figure in pairs(figures) do
  figure.id, figure.modelPath, figure.attributeId, figure.bodyRadius = id, "models/prefabs/shoot_hero", 1000, 0.4
end

-- Instead of the rules' answers.
local ask = { GetRoleBaseHeroNatvInfo, GetRoleBaseEnemyNatvInfo, GetAttrNatvInfo }
function GetRoleBaseHeroNatvInfo(id) return figures[id] or ask[1](id) end
function GetRoleBaseEnemyNatvInfo(id) return figures[id] or ask[2](id) end
function GetAttrNatvInfo(id)
  return id == 1000 and { id = 1000, hp = 1000, attackLower = 10, moveSpeed = 4 } or ask[3](id)
end

function GetShootMazeBuffCount(kind) return kind end

-- What is told

local names, buffs, fallen, hps = {}, {}, {}, {}   -- of each character, by its chaId
local sheet = {}   -- of the hero
local later = {}   -- acts that follow, with their times
local story, told, began, last = {}, {}, 0, nil
local function Level() return game.ShootGameManager.Instance end
local function Name(one) return one and names[one.chaId] or "nobody" end
local function Number(value) return (string.format("%.1f", value):gsub("%.0$", ""):gsub("^%-0$", "0")) end
local function Last(path) return (path:match("[^/]*$"):gsub("^shoot_", "")) end
local function Sorted(set)
  local keys = {}
  for key in pairs(set) do table.insert(keys, key) end
  table.sort(keys)
  return keys
end
local function Tell(...)
  local time = string.format("%.2f", Level().LevelTime - began)
  table.insert(story, (time ~= last and "\n" .. time .. " " or ", ") .. string.format(...))
  last = time
end
local function TellOnce(...)   -- while it goes on in each frame
  local now, text = Level().LevelTime, string.format(...)
  if now - (told[text] or -1) > 0.12 then Tell(text) end
  told[text] = now
end

function DamageValue(info, isHeal)
  local amount = math.floor(info.fixedDamage + 10 * info.damagePer / 10000 + 0.5)
  Tell("%s %s %s by %d", Name(info.attacker), isHeal and "heals" or "hits", Name(info.defender), amount)
  return amount
end
local replaced = {
  { "ShootAudioManager", "PlaySound", function(_, path)
    if path ~= "" then TellOnce("sound %s", Last(path)) end
  end },
  { "ShootAudioManager", "PlayLoopSound", function(_, path) Tell("loop %s", Last(path)) end },
  { "ChaState", "PlaySkillAnim", function(one, number)
    Tell("%s moves %d", Name(one), number)
    one.IsSkilling = true
  end },
  { "ChaState", "StopSkill", function(one)
    if one.IsSkilling then Tell("%s is done", Name(one)) end
    one.IsSkilling = false
  end },
  { "ShootEffectManager", "_CreateEffect", function(_, info, place, rotation)
    TellOnce("%s at %s,%s", Last(info.prefabPath), Number(place.x), Number(place.z - origin.z))
    local effect = game.EffectEntity()
    effect:SetEffectInfo(info)
    effect.effectLogicTRS:SetPositionAndRotation(place, rotation)
    return effect
  end },
}

local attributes = {
  "attackPer", "attackLower", "hpPer", "leechPer", "moveSpeedPer", "moveSpeedPerAnim", "finalDamagePer",
  "finalDamageReducePer", "powerGetPer", "absorbItemRangePer", "rifleDamagePer", "shotgunDamagePer", "shotgunRepelPer",
  "laserGunDamagePer", "trailingEjectionWall", "cannotBeSelected", "immune",
}

local function Sheet()
  local hero = SkillStage.hero
  local now = { power = Level():GetCurPowerPoint(), shield = hero.Shield }
  for _, name in ipairs(attributes) do now[name] = hero.property[name] end
  return now
end

-- Tells of buffs that came and went, of the dead, and of the hero's attributes and power. Once in each frame.
function SkillStage.Watch()
  for _, act in ipairs(later) do
    if act[1] and Level().LevelTime > act[1] - 0.01 then
      act[1] = nil
      act[2]()
    end
  end
  for _, id in ipairs(Sorted(names)) do
    local name, one = names[id], game.CharacterManager.Instance:GetChaStateById(id)
    local now = {}
    for buff in pairs(one and one.buffs or {}) do now[buff] = true end
    for _, buff in ipairs(Sorted(now)) do if not buffs[id][buff] then Tell("%s has %d", name, buff) end end
    for _, buff in ipairs(Sorted(buffs[id])) do if not now[buff] then Tell("%s loses %d", name, buff) end end
    buffs[id] = now
    local hp = one and one.resource.hp or 0
    if hp ~= hps[id] then Tell("%s has %d left", name, hp) end
    hps[id] = hp
    if one and one.IsDead and not fallen[id] then Tell("%s falls", name) end
    fallen[id] = one and one.IsDead
  end
  local now = Sheet()
  for _, name in ipairs(Sorted(now)) do
    if now[name] ~= sheet[name] then Tell("%s %s", name, Number(now[name])) end
  end
  sheet = now
end

-- Its acts

-- In a level whose heroes are these.
SkillStage.heroes = { hero, mate }
function SkillStage.Open()
  origin = Level():GetPlayer().transform:position()
  for _, one in ipairs(replaced) do Client.Replace(game[one[1]], one[2], one[3]) end
end

-- The hero stands at 0, 0 and looks along z, the mate to the left. Enemies stand where the places tell, the first one
-- as a boss if wanted.
function SkillStage.Begin(places, hasBoss)
  local characters = game.CharacterManager.Instance
  game.ShootSkillManager.Instance:Dispose()
  for _, side in ipairs { characters.enemysChars, characters.ourChars } do
    for _, one in ipairs(side) do
      local figure = figures[one.characterInfo.id]
      if not figure or not figure.camp then characters:PoolClose(one) end
    end
  end
  names, buffs, fallen, hps = {}, {}, {}, {}
  local function Enter(one, name, place)
    for buff in pairs(one.buffs) do one:RemoveBuff(buff, true) end
    one.transform:setPosition(origin + place)
    one:ForceChangeHP(one.property.HPLimit)
    names[one.chaId], buffs[one.chaId], hps[one.chaId] = name, {}, one.resource.hp
    return one
  end
  SkillStage.hero = Enter(Level():GetPlayer(), "hero", Vec3())
  SkillStage.mate = Enter(Level():GetAllTeamPlayer()[1], "mate", Vec3(-3, 0, 0))
  Enter(SkillStage.hero.subordinateList[1], "companion", Vec3(0, 0, -1))
  SkillStage.enemies = {}
  for i, place in ipairs(places) do
    local kind = hasBoss and i == 1 and boss or dummy
    local one = characters:CreateCharacter(kind, 1, origin, 180, 1, 2, 1, true, nil)
    SkillStage.enemies[i] = Enter(one, kind == boss and "boss" or "enemy" .. i, Vec3(place[1], 0, place[2]))
  end
  Level():SetPowerPoint(50)
  sheet, story, told, later, last = Sheet(), {}, {}, {}, nil
  Client.engine.Random.restart(1)
  began = Level().LevelTime
end

-- The player's skill, aimed at the first enemy.
function SkillStage.Use(skill)
  local skills, enemy = game.ShootSkillManager.Instance, SkillStage.enemies[1]
  skills:AddActiveSkill(SkillStage.hero, skill)
  local slot = #skills.activeSkillList
  local type = skills.activeSkillList[slot].info.releaseType
  skills:PlayActiveSkill(slot - 1, type == 4 and enemy or nil, type < 4 and enemy.transform:position() or Vec3(), Quat())
end
-- What a character decides by itself.
function SkillStage.Decide(one, skill, target)
  one:SetAttackTarget(target)
  game.ShootSkillManager.Instance:PlaySkill(one, skill)
end
function SkillStage.Give(one, buff) one:AddBuff(game.ShootBuffManager.Instance:CreateBuffObj(one, buff)) end
function SkillStage.Strike(attacker, target, amount)
  game.DamageManager.Instance:DoDamage(attacker, attacker.property, target, amount, 0, game.EDamageType.Attack, false)
end

function SkillStage.Change(one, field, value)   -- of its configuration
  local info = one.characterInfo
  info[field] = value
  one.characterInfo = info
end
function SkillStage.Move(one, x, z) one.transform:setPosition(origin + Vec3(x, 0, z)) end
-- So fast, in units a second, along x and back.
function SkillStage.Walk(one, speed, seconds)
  for frame = 1, seconds * 10 do
    SkillStage.After(frame / 10, function()
      local place = one.transform:position()
      one.transform:setPosition(place + Vec3((frame > seconds * 5 and -speed or speed) / 10, 0, 0))
    end)
  end
end
-- The hero and the first enemy hit each other, so often, once in a second.
function SkillStage.Blows(count)
  local one, other = SkillStage.hero, SkillStage.enemies[1]
  for second = 1, count do
    SkillStage.After(second, function()
      SkillStage.Strike(one, other, 10)
      SkillStage.Strike(other, one, 10)
    end)
  end
end
function SkillStage.After(seconds, act) table.insert(later, { began + seconds, act }) end

function SkillStage.Story() return table.concat(story) end
