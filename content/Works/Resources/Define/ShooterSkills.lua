-- The skills, buffs and effects of the shooting game: a record for each id, or nil for an unknown one. Missing fields
-- are 0, "" or false. Times are in seconds, but in milliseconds among a buff's numbers; names in Per and a buff's
-- shares are ten-thousandths. The first id of a hundred chooses the class.
local passive, decided, active, tower, reacting = 1, 2, 3, 4, 5   -- who uses a skill: itself, its character, the player
local put, area, direction, select, click = 1, 2, 3, 4, 5         -- how the player aims it

local function Aimed(releaseType, more)
  local skill = { skillType = active, releaseType = releaseType, consume = 10, cooldown = 5, releaseDistance = 8,
                  releaseParam1 = 8, releaseParam2 = 6 }
  for key, value in pairs(more or {}) do skill[key] = value end
  return skill
end
local function Decided(more)
  local skill = { skillType = decided, cooldown = 8, initialCooldown = 3, releaseDistance = 12 }
  for key, value in pairs(more or {}) do skill[key] = value end
  return skill
end
-- A skill that strikes an area of this radius. Its circle is as wide as the second parameter tells.
local function Area(radius, more)
  local skill = Aimed(area, more)
  skill.releaseParam1, skill.releaseParam2 = 1, 2 * radius
  return skill
end
local skills = {
  [100001] = { skillType = passive, buffId1 = 5301 },
  [100002] = { skillType = tower, releaseType = put, consume = 30, cooldown = 10, param1 = 2003, releaseParam1 = 2,
               releaseParam2 = 2 },
  -- skills of heroes
  [100101] = Area(4, { buffId1 = 5101 }), [100201] = Decided { buffId1 = 5301 },
  [100301] = Aimed(click, { buffId1 = 2201 }), [100501] = Aimed(direction, { releaseParam1 = 12 }),
  [100601] = Decided { fixedDamage = 100, damagePer = 1000 }, [100701] = Aimed(select), [100901] = Area(2.5),
  [101101] = Area(4, { buffId1 = 5101, buffId2 = 205202 }),
  [101201] = { skillType = reacting, buffId1 = 5301, cooldown = 3 }, [101301] = Aimed(select),
  [101401] = { skillType = reacting, buffId1 = 3201 },
  [101501] = Aimed(click, { buffId1 = 5301 }), [101701] = Aimed(click), [102301] = Area(4, { buffId1 = 5101 }),
  [102501] = Aimed(click, { buffId1 = 5101 }), [102701] = Aimed(select), [102801] = Decided { buffId1 = 5301 },
  [102901] = Area(3),
  -- skills of monsters
  [900101] = Decided { buffId1 = 5201 }, [900301] = Decided { releaseDistance = 2 }, [910101] = Decided(),
  [910201] = Decided { buffId1 = 5301 }, [910301] = Decided(), [910401] = Decided(), [910501] = Decided(),
  [910601] = Decided(), [910701] = Decided { buffId1 = 5301 }, [910801] = Decided { buffId1 = 5101 },
  [910901] = Decided(), [911001] = Decided(), [911101] = Decided { cooldown = 12 }, [911201] = Decided(),
}
-- The effects that a skill shows, in the order in which its class in `client/shooter/content/skills/` counts them.
local looks = {
  [100101] = { "bomb", "bomb", "blow_up" }, [100501] = { "muzzle", "exhaust", "blow" },
  [100601] = { "orb_of_medicine", "heal" },
  [100701] = { "dust", "exhaust", "dust", "muzzle", "rocket", "blow_up" }, [100901] = { "whirl" },
  [101101] = { "muzzle", "whirl", "zone", "blow" }, [101301] = { "tracer_of_light", "blow", "blow_up" },
  [101701] = { "muzzle", "ray", "blow" }, [102301] = { "zone" }, [102501] = { "muzzle", "beam", "blow_up" },
  [102701] = { "muzzle", "aim", "blow", "muzzle", "tracer", "blow" }, [102901] = { "whirl", "blow_up" },
  [900301] = { "burning", "blow_up" }, [910101] = { "muzzle", "bomb", "mark", "pool" }, [910201] = { "muzzle", "mark" },
  [910301] = { "muzzle", "orb", "blow" }, [910401] = { "orb", "blow" }, [910501] = { "muzzle", "blow" },
  [910601] = { "muzzle", "muzzle", "dust" }, [910701] = { "dust", "mark", "dust" }, [910801] = { "muzzle", "flames" },
  [910901] = { "muzzle", "mark", "blow_up" }, [911001] = { "exhaust" },
}

-- Buffs. Attributes stand in pairs of their number and a value. A buff without a duration stays.
local function Attributes(duration, ...) return { buffType = 1, duration = duration, args = { ... } } end
local function EachFrame(...) return { firestTick = true, args = { ... } } end
local stun, shield, death, taunt, stubborn, hurts, heals = 9, 2, 3, 4, 5, 6, 7
local buffs = {
  [5101] = { buffType = 1, duration = 2, effectId = { 4 }, args = { 6, -3000 } },         -- makes slow
  [5301] = { buffType = 1, targetType = 6, duration = 5, effectId = { 3 }, args = { 2, 2000 } },   -- helps all heroes
  [5201] = { buffType = hurts, duration = 2, effectId = { 5 }, tickTime = 0.5, args = { 2000, 5 } },   -- sets on fire
  [5401] = { buffType = stun, duration = 1, effectId = { 6 } },
  [5501] = { buffType = death, duration = 5, effectId = { 347 }, args = { 3, 10000, 20 } },
  [5601] = { buffType = taunt, duration = 5, effectId = { 364 }, tickTime = 0.5, args = { 5, 5801 } },
  [5801] = { buffType = stubborn },                                                       -- keeps the present target
  [5701] = { buffType = heals, duration = 3, effectId = { 366 }, tickTime = 1, args = { 500, 20 } },
  [2201] = { buffType = shield, duration = 8, effectId = { 351, 352, 353 }, firestTick = true, args = { 1000, 50 } },
  [2401] = { buffType = 1, duration = 8, effectId = { 3 }, firestTick = true, args = { 2, 500 } },
  [3201] = { duration = 5, maxStack = 3 }, [3701] = EachFrame(500, 30000), [4101] = EachFrame(1000, 300),
  [9901] = { duration = 3, effectId = { 6 } },
  [9401] = { buffType = 1, duration = 2, effectId = { 4 }, args = { 6, -2000 } },
  [9501] = { buffType = hurts, duration = 2, tickTime = 1, args = { 1000, 5 } },
  [9701] = Attributes(10, 2, 3000), [205202] = Attributes(3, 21, -2000),
  [400401] = {}, [400501] = {}, [400601] = {},
  -- Buffs that strengthen a hero's skill:
  [104501] = { args = { 2 } }, [104601] = { args = { 5101, 5000 } }, [104701] = {}, [104801] = {}, [105201] = {},
  -- Buffs that the player gathers in the maze:
  [100101] = EachFrame(3000, 3, 10000, 10, 5101), [100201] = { args = { 2000 } }, [100301] = EachFrame(50, 10000),
  [100401] = EachFrame(20), [100501] = EachFrame(10000, 2000), [100601] = { args = { 500 } },
  [100801] = { args = { 500, 10 } }, [100901] = { args = { 300, 10 } }, [101001] = { args = { 200, 200, 10 } },
  [101201] = EachFrame(1000, 3500), [101301] = { args = { 2000, 5 } }, [101401] = EachFrame(30, 5000, 300),
  [101501] = { duration = 5, args = { 1000 } }, [101601] = { args = { 2000 } }, [101701] = { args = { 20 } },
  [101801] = EachFrame(5000), [101901] = EachFrame(30, 2000), [102001] = EachFrame(50, 3000),
  [102301] = EachFrame(200, 3000), [102401] = EachFrame(2000), [102601] = { args = { 1000 } },
  [102701] = { args = { 3000, 2000 } }, [102801] = EachFrame(4000, 5000, 10, 2000), [103701] = { args = { 2000 } },
  [103901] = { args = { 500 } }, [104001] = { args = { 2000, 2000, 5101 } }, [104101] = { args = { 2 } },
  [104201] = { args = { 2000, 2000, 5101 } }, [104401] = { args = { 2000 } },
}
for number = 3001, 3027 do buffs[number * 100 + 1] = { maxStack = 7, firestTick = true } end   -- buffs of a run

-- Effects by their ids. One without seconds stays until its character, skill or gift ends it.
local effects = {}
local function Effect(look, seconds, ...)
  for _, id in ipairs { ... } do
    effects[id] = { prefabPath = "models/effects/" .. look, bindPointName = "Body", lifeTime = seconds or -1 }
  end
end
Effect("blow", 1, 1, 329, 351, 353, 354, 355, 369, 370, 371, 372)
Effect("ray_of_lightning", 0.4, 346, 376)
Effect("blow_up", 1, 347, 381)
Effect("heal", 1, 366)
Effect("heal", nil, 368)
Effect("beam", nil, 352, 364, 367)   -- shields, and a sign on who draws attacks
Effect("burning", nil, 5)
Effect("stars", nil, 6)              -- stars around the head of who is stunned or confused
Effect("blade_star", nil, 350, 375)   -- blades that circle around the hero
Effect("blade", nil, 384)
Effect("blade_boomerang", nil, 383)
Effect("tracer", nil, 374, 389)      -- needles and splinters
Effect("rocket", nil, 387)
Effect("bomb", nil, 386)             -- a bottle of fire
Effect("slam", nil, 391)             -- a boss slams the ground, with dust around its feet
Effect("exhaust", nil, 392, 393, 394, 395)
-- Effects on the ground: a fence around a boss, who is strong or slow, the hero's burning trail, burning places, the
-- force field.
for id, look in pairs { [2] = "fence", [3] = "strong", [4] = "chill", [377] = "exhaust", [380] = "fire",
                        [382] = "field" } do
  effects[id] = { prefabPath = "models/effects/" .. look, lifeTime = -1 }
end

function GetSkillNatvInfo(id)
  local skill = skills[id]
  if not skill then return nil end
  skill.id = id
  skill.fixedDamage, skill.damagePer = skill.fixedDamage or 20, skill.damagePer or 10000
  skill.skillAnimName = id < 900000 and 1 or 2   -- heroes have one clip for all skills, monsters show how they attack
  skill.skillAnimDuration = 1
  for number, look in ipairs(looks[id] or {}) do skill["resPath" .. number] = "models/effects/" .. look end
  return skill
end
function GetBuffNatvInfo(id)
  local buff = buffs[id]
  if not buff then return nil end
  buff.id, buff.args = id, buff.args or {}
  while #buff.args < 2 do table.insert(buff.args, 0) end
  return buff
end
function GetEffectNatvInfo(id) return effects[id] end

-- The numbers of a run's buffs at each level, as several results. Times are in milliseconds. With each level the number
-- in the place `grows` gets as much greater as it was at first: more blades, a hotter fire, a longer attack of a drone.
ShootRogueBuffConfig = ShootRogueBuffConfig or {}
local numbers = {
  [300101] = { 3000, 3, 2.5, 0.6, 1500, 100, 10, 5000, 500, 0.5, 300, 100, grows = 2 },
  [300201] = { 4000, 3, 200, 8, 1.5, 100, 10, grows = 2 },
  [300301] = { 1, 3000, 1, 200, 20, 500, grows = 4 },
  [300401] = { 1001, 5000, 3000, grows = 2 }, [300501] = { 1001, 5000, 3000, grows = 2 },
  [300601] = { 5000, 3, 3000, 1.5, 4, 8, 10, 50, 500, grows = 2 },
  [300701] = { 5000, 4, 200, 10, 10, 1.5, 10, 100, grows = 2 },
  [300801] = { 2, 1, 5, 20, 500, grows = 3 },
  [300901] = { 4000, 4, 100, 10, 0.5, 10, 80, 500, grows = 2 },
  [301101] = { 4000, 2, 300, 12, 400, 600, 0.5, 10, 80, 500, grows = 2 },
  [301201] = { 1001 }, [301301] = { 1002 }, [301401] = { 1003 }, [301501] = { 1004 },
  [302101] = { 5000, 500, grows = 2 },   -- healed heroes turn from what they do, so it leaves them time to open a gate
}
for _, id in ipairs { 301601, 301701, 301801, 301901, 302001, 302201, 302301, 302401, 302501, 302601, 302701 } do
  numbers[id] = false   -- these buffs have one number, which grows with the level
end
for id, values in pairs(numbers) do
  ShootRogueBuffConfig["GetShootRoguelikeBuff" .. id .. "Config"] = function(level)
    if not values then return 1000 * level end
    local now = { table.unpack(values) }
    if values.grows then now[values.grows] = now[values.grows] * level end
    return table.unpack(now)
  end
end
