-- A stage for the skills and buffs of the shooting game: a hero, a mate and a few enemies who only stand there, and a
-- text that tells what a skill or buff does, moment by moment. `content/samples/skills.lua` shows all of them on it.
SkillStage = {}

local Vec3, Quat = Client.engine.Vec3, Client.engine.Quat
local game = Client.Vorn.ShootingGame
local origin   -- where the hero stands
local hero, mate, companion, dummy, boss = 2091, 2092, 2093, 3091, 3092
local figures = {
  [hero] = { name = "hero", chaType = 1, camp = 1, subordinateId = companion },
  [mate] = { name = "mate", chaType = 2, camp = 1 },
  [companion] = { name = "companion", chaType = 2, camp = 1, cannotBeSelected = true },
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

-- What is told

local names, buffs = {}, {}   -- of each character
local story, told, began, last = {}, {}, 0, nil
local function Level() return game.ShootGameManager.Instance end
local function Name(one) return one and names[one.chaId] or "nobody" end
local function Number(value) return (string.format("%.1f", value):gsub("%.0$", ""):gsub("^%-0$", "0")) end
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
    if path ~= "" then TellOnce("sound %s", path:match("[^/]*$")) end
  end },
  { "ShootAudioManager", "PlayLoopSound", function(_, path) Tell("loop %s", path:match("[^/]*$")) end },
  { "ChaState", "PlaySkillAnim", function(one, number)
    Tell("%s moves %d", Name(one), number)
    one.IsSkilling = true
  end },
  { "ChaState", "StopSkill", function(one)
    if one.IsSkilling then Tell("%s is done", Name(one)) end
    one.IsSkilling = false
  end },
  { "ShootEffectManager", "_CreateEffect", function(_, info, place, rotation)
    TellOnce("%s at %s,%s", info.prefabPath:match("[^/]*$"), Number(place.x), Number(place.z - origin.z))
    local effect = game.EffectEntity()
    effect:SetEffectInfo(info)
    effect.effectLogicTRS:SetPositionAndRotation(place, rotation)
    return effect
  end },
}

-- Tells of buffs that came and went, and of the dead. Once in each frame.
function SkillStage.Watch()
  for id, name in pairs(names) do
    local one = game.CharacterManager.Instance:GetChaStateById(id)
    local now = {}
    for buff in pairs(one and one.buffs or {}) do now[buff] = true end
    for buff in pairs(now) do if not buffs[id][buff] then Tell("%s has %d", name, buff) end end
    for buff in pairs(buffs[id]) do if not now[buff] then Tell("%s loses %d", name, buff) end end
    buffs[id] = now
    if one and one.IsDead and not buffs[id].dead then Tell("%s falls", name) end
    if one and one.IsDead then buffs[id].dead = true end
  end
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
  for _, one in ipairs(characters.enemysChars) do characters:PoolClose(one) end
  names, buffs, story, told, last = {}, {}, {}, {}, nil
  local function Enter(one, name, place)
    for buff in pairs(one.buffs) do one:RemoveBuff(buff, true) end
    one.transform:setPosition(origin + place)
    one:ForceChangeHP(one.property.HPLimit)
    names[one.chaId], buffs[one.chaId] = name, {}
    return one
  end
  SkillStage.hero = Enter(Level():GetPlayer(), "hero", Vec3())
  SkillStage.mate = Enter(Level():GetAllTeamPlayer()[1], "mate", Vec3(-3, 0, 0))
  SkillStage.enemies = {}
  for i, place in ipairs(places) do
    local kind = hasBoss and i == 1 and boss or dummy
    local one = characters:CreateCharacter(kind, 1, origin, 180, 1, 2, 1, true, nil)
    SkillStage.enemies[i] = Enter(one, kind == boss and "boss" or "enemy" .. i, Vec3(place[1], 0, place[2]))
  end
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

function SkillStage.Story() return table.concat(story) end
