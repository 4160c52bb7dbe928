-- Tells how a level of the shooting game goes: who comes and falls, who uses which skill, whom skills and buffs hit,
-- and the player's power, experience and gifts. `content/samples/shooter.lua` and `maze.lua` let it speak.
ShooterReport = ShooterReport or {}

local game, Say = Client.Vorn.ShootingGame, Game.Say
local characters, slots, casts = {}, {}, {}   -- characters and skills as they were a frame ago
local hits, order = {}, {}                    -- hits of this frame, and their order
local power, experience, gifts
local function Name(one) return one.characterInfo.name .. " " .. one.chaId end

-- The client asks the rules what each hit is worth, so they can be told here. Shots are only summed up, by the client
-- itself.
local worth = DamageValue
function DamageValue(info, isHeal)
  local amount, defender = worth(info, isHeal), info.defender
  if isHeal or info.weaponId > 0 or defender.immuneTime > 0 then return amount end
  local by = info.damageId > 0 and "Buff " .. info.damageId or "A skill or buff"
  if info.attacker and info.damageId == 0 then by = by .. " of " .. info.attacker.characterInfo.name end
  if not hits[by] then
    hits[by] = {}
    table.insert(order, by)
  end
  table.insert(hits[by], string.format("%s by %d", Name(defender), amount))
  return amount
end

local function TellHits()
  for _, by in ipairs(order) do Say("  %s hits %s", by, table.concat(hits[by], ", ")) end
  hits, order = {}, {}
end

local function TellCharacters()
  local all = game.CharacterManager.Instance
  for _, side in ipairs { all.ourChars, all.enemysChars } do
    for _, one in ipairs(side) do
      if characters[one.chaId] == nil then Say("%s is born with %d hit points", Name(one), one.resource.hp) end
      if one.IsDead and not characters[one.chaId] then Say("%s falls", Name(one)) end
      characters[one.chaId] = one.IsDead
    end
  end
end

-- Tells of power points that drop: orbs on the ground, which fly to the player when he comes near.
local orbs = 0
local function TellDrops()
  local place, now = game.ShootPowerManager.Instance:transform(), 0
  for i = 0, place:childCount() - 1 do
    if place:child(i):object():active() then now = now + 1 end
  end
  if now > orbs then Say("  Something drops: %d on the ground", now) end
  orbs = now
end

-- Tells who uses a skill. He gets a new one in its place, which cools down first, and by which it is noticed.
local function TellSkills()
  local skills, running = game.ShootSkillManager.Instance, {}
  for slot, skill in ipairs(skills.activeSkillList) do
    if slots[slot] and slots[slot] ~= skill then Say("%s uses skill %d", Name(skill.caster), skill.info.id) end
    slots[slot] = skill
  end
  for _, skill in ipairs(skills.runningSkillList) do
    running[skill] = true
    if skill.info.skillType == 2 and not casts[skill] then Say("%s uses skill %d", Name(skill.caster), skill.info.id) end
  end
  casts = running
end

local function TellNumbers()
  local points, run = game.ShootPowerManager.Instance.PowerPoint, game.ShootRoguelikeManager.Instance
  local now = string.format("%d in level %d", run.CurrExp, run.CurrLevel)
  if points ~= power then Say("Power: %d", points) end
  if now ~= experience then Say("Experience: %s", now) end
  local own = table.concat(Shooter.run and Shooter.run.gifts or {}, ", ")
  if own ~= gifts and own ~= "" then Say("Gifts: %s", own) end
  power, experience, gifts = points, now, own
end

-- To be called in each frame of a level.
function ShooterReport.Watch()
  if game.ShootGameManager.Instance.IsOver then return end
  TellSkills()
  TellHits()
  TellCharacters()
  TellDrops()
  TellNumbers()
end

-- To be called at the end of a level while that is still there, as `Shooter.ended` is.
function ShooterReport.Finish(isWon)
  ShooterReport.Watch()
  Say("The level is %s", isWon and "won" or "lost")
  local level = game.ShootGameManager.Instance
  for _, hero in ipairs(game.CharacterManager.Instance.originalOurChars) do
    Say("%s has %d of %d left", Name(hero), hero.resource.hp, hero.property.HPLimit)
  end
  for _, weapon in ipairs(level:GetLevelDamageInfo()) do
    Say("Weapon %d dealt %d in %d hits", weapon.weaponid, weapon.totalDamage, weapon.damageCount)
  end
  local damage, sources = game.ShootRoguelikeManager.Instance:GetDamageStatistics(), {}
  for source in pairs(damage) do table.insert(sources, source) end
  table.sort(sources)
  for _, source in ipairs(sources) do
    Say("%s dealt %d", source == 0 and "The hero's shots and skills" or "Buff " .. source, damage[source])
  end
  characters, slots, casts, power, experience, gifts = {}, {}, {}, nil, nil, nil
end
