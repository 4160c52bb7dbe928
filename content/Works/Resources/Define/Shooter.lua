-- What the client asks about the shooting game: a record for each id, or nil for an unknown one. Missing fields
-- are 0, "" or false, but paces, sizes and counts are 1, and shares are whole. Names that end in Per are
-- ten-thousandths.
local heroes = {   -- heroes have ids that begin with 20 to 29
  [2001] = { name = "Scout", chaType = 1, camp = 1, modelPath = "models/prefabs/shoot_hero", attributeId = 100,
             bulletDirToTarget = 0.5, aiType = 999, bodyRadius = 0.4, searchRadius = 12, followInnerDis = 1,
             followOuterDis = 2, corpseTime = 4 },
  [2002] = { name = "Gunner", chaType = 2, camp = 1, modelPath = "models/prefabs/shoot_gunner", attributeId = 110,
             armsId = 1001, aiType = 1, bodyRadius = 0.4, searchRadius = 12, followInnerDis = 2, followOuterDis = 4,
             followInnerDis2 = 4, followOuterDis2 = 7, corpseTime = 4 },
  [2003] = { name = "Turret", chaType = 3, camp = 1, modelPath = "models/prefabs/shoot_turret", attributeId = 100,
             armsId = 1006, bulletDirToTarget = 0.5, aiType = 2, bodyRadius = 1, searchRadius = 12, rotateAxis = 2,
             corpseTime = 1 },
}
-- Drones that the gifts of a run bring; the client knows them by these ids. One hovers at each side of the hero.
for id, aiType in pairs { [299996] = 5, [299997] = 6 } do
  heroes[id] = { name = "Drone", chaType = 2, camp = 1, modelPath = "models/prefabs/shoot_drone", attributeId = 100,
                 aiType = aiType, bodyRadius = 0.4, searchRadius = 12, cannotBeSelected = true }
end
local enemies = {
  [3001] = { name = "Beetle", chaType = 5, modelPath = "models/prefabs/shoot_beetle", attributeId = 200, armsId = 1003,
             aiType = 3, bodyRadius = 0.4, searchRadius = 30, corpseTime = 2, canattackRepel = true, isZerg = 1,
             rankPoint = 10 },
  [3002] = { name = "Walker", chaType = 7, modelPath = "models/prefabs/shoot_walker", attributeId = 300, armsId = 1004,
             aiType = 3, skillId1 = 911101, skillId2 = 910901, bodyRadius = 1, searchRadius = 30, corpseTime = 3,
             rankPoint = 100 },
  [3003] = { name = "Spitter", chaType = 6, modelPath = "models/prefabs/shoot_spitter", attributeId = 210, armsId = 1003,
             aiType = 3, skillId1 = 910101, bodyRadius = 0.6, searchRadius = 30, corpseTime = 2, isZerg = 1,
             rankPoint = 30 },
  [3004] = { name = "Runner", chaType = 5, modelPath = "models/prefabs/shoot_runner", attributeId = 220, armsId = 1003,
             aiType = 3, bodyRadius = 0.3, searchRadius = 30, corpseTime = 2, canattackRepel = true, isZerg = 1,
             rankPoint = 10 },
  [3005] = { name = "Mother", chaType = 7, modelPath = "models/prefabs/shoot_mother", attributeId = 310, armsId = 1003,
             aiType = 3, skillId1 = 910101, skillId2 = 911001, bodyRadius = 1, searchRadius = 30, corpseTime = 3,
             isZerg = 1, rankPoint = 100 },
}
for _, man in ipairs { heroes[2001], heroes[2002] } do man.deathAudio = "audio/shoot_fallen_man" end
for _, enemy in pairs(enemies) do
  enemy.deathAudio = enemy.isZerg and "audio/shoot_fallen_bug" or "audio/shoot_fallen_walker"
end
-- Sheets of attributes. That of a character has the id `attributeId` + level - 1.
local sheets = {
  [100] = { hp = 1000, attackLower = 30, attackUpper = 40, moveSpeed = 5 },
  [110] = { hp = 800, attackLower = 12, attackUpper = 16, moveSpeed = 5 },   -- a mate helps, but wins no level alone
  [200] = { hp = 100, attackLower = 16, attackUpper = 20, moveSpeed = 2.5 },
  [210] = { hp = 600, attackLower = 20, attackUpper = 25, moveSpeed = 2 },
  [220] = { hp = 60, attackLower = 12, attackUpper = 16, moveSpeed = 5 },
  [300] = { hp = 2500, attackLower = 30, attackUpper = 40, moveSpeed = 1.5 },
  [310] = { hp = 3000, attackLower = 30, attackUpper = 40, moveSpeed = 2 },
  [400] = { weaponAttack = 10 },
}
local function Weapon(name, gunType, bullet, more)
  local weapon = { name = name, gunType = gunType, ballistic = { bullet }, attributeId = 400, attackDistance = 10,
                   damagePer = { 10000, 10000, 10000 }, canMoveInAttack = true }
  for key, value in pairs(more or {}) do weapon[key] = value end
  weapon.pursuitDistance = weapon.attackDistance   -- how near a teammate comes
  return weapon
end
local rifle = { modelPath = "models/prefabs/shoot_rifle", aniControllerPath = "models/anim/shoot_rifle",
                ammunitionNumber = 30, ammunitionTime = 1.5, hasFirePose = true }
local launcher = { modelPath = "models/prefabs/shoot_launcher", ammunitionNumber = 30, ammunitionTime = 1.5,
                   aniControllerPath = "models/anim/shoot_rifle", hasFirePose = true }
local weapons = {
  [1001] = Weapon("Rifle", 2, 2, rifle),
  [1002] = Weapon("Flames", 5, 6, { modelPath = "models/prefabs/shoot_rifle", attackDistance = 3.5, ammunitionNumber = 50,
                                    ammunitionTime = 2 }),
  [1003] = Weapon("Claws", 7, 4, { attackDistance = 1.5 }),
  [1004] = Weapon("Howitzer", 8, 7, { attackDistance = 9 }),
  [1005] = Weapon("Rockets", 8, 5, launcher),
  [1006] = Weapon("Beam", 6, 3, rifle),
  [1007] = Weapon("Laser", 6, 9, rifle),
  [1008] = Weapon("Light saber", 7, 8, { modelPath = "models/prefabs/shoot_blade", attackDistance = 1.5,
                                         aniControllerPath = "models/anim/shoot_blade" }),
  [1009] = Weapon("Pistols", 1, 1, { modelPath = "models/prefabs/shoot_rifle", isTwoGun = true }),
}
local items = {
  [4] = { paras = 500 }, [5] = {}, [6] = { type = 1, paras = 3000 },
  [7] = { paras = 5 }, [8] = { paras = 10 }, [9] = { paras = 20 }, [10] = { paras = 50 }, [11] = {},
  [12] = { itemAudio = "audio/shoot_pickup", getEffect = 1, model = "models/prefabs/shoot_charge" },
}
local tasks = {
  [1] = { taskType = 1, desc = "Defeat 3 beetles", taskLimit = 3 },
  [2] = { taskType = 1, desc = "Defeat the walker", taskLimit = 1, unitGroupId = 3 },
  [3] = { taskType = 1, desc = "The first wave", taskLimit = 6, unitGroupId = 1 },
  [4] = { taskType = 1, desc = "The second wave", taskLimit = 8, unitGroupId = 2 },
  [5] = { taskType = 1, desc = "Defeat the mother", taskLimit = 1, unitGroupId = 3 },
}
local drops = {
  [1] = { { itemId = 8, itemType = 4, dropType = 1, weight = 10000 } },
  [4] = { { itemId = 8, itemType = 4, weight = 7000 }, { itemId = 11, itemType = 4, weight = 3000 } },   -- chest drops
  [2] = { { itemId = 1005, itemType = 1 } }, [3] = { { itemId = 12, itemType = 2, count = 1 } },   -- script's drops
}

local function ById(records, fill)
  return function(id)
    local record = records[id]
    if not record then return nil end
    record.id = id
    if fill then fill(record) end
    return record
  end
end

GetRoleBaseHeroNatvInfo, GetRoleBaseEnemyNatvInfo = ById(heroes), ById(enemies)
GetAttrNatvInfo, GetWeaponNatvInfo = ById(sheets), ById(weapons)
GetTaskNatvInfo = ById(tasks)
GetShootItemNatvInfo = ById(items, function(item)
  item.model, item.scale = item.model or "models/prefabs/shoot_orb", 0.3
end)
function GetDropNatvInfo(id) return drops[id] end

-- What a hit or a healing is worth, with all that buffs add to attack and armour. A critical hit is worth half as much
-- again, or more.
function DamageValue(info, isHeal)
  local own, other, amount = info.attackProp, info.defender, info.fixedDamage
  if own then
    amount = amount + (own.attackLower * (1 + own.attackPer / 10000) + own.attackFixed) * info.damagePer / 10000
    if not isHeal then
      local armour = other and other.property
      local share = own.finalDamagePer - (armour and armour.finalDamageReducePer or 0)
      if other and other.characterInfo.chaType == 7 then share = share + own.finalDamagePerToBoss end
      amount = amount * math.max(0, 1 + share / 10000)
      local chance = own.critPer - (armour and armour.resistancePer or 0)   -- chance of a critical hit
      if own.critPer > 0 and Client.engine.Random.value() * 10000 < chance then
        amount = amount * (1.5 + own.critDamagePer / 10000)
      end
    end
  end
  return math.floor(amount + 0.5)
end

function CheckPlayerPrefsAuto() return false end   -- whether the player has the hero fight by itself
function ShootMazeCheckPlayerResurrection() return false end
function GetStageIsPass() return false end
function GetShootEachEffectMaxCount() return 20 end
function GetShootMazeBuffCount(kind) return kind == 2 and Shooter.run and #Shooter.run.gifts or 0 end   -- buffs by kind
function GetAudioRoarIntervalMin() return 5 end
function GetAudioRoarIntervalMax() return 15 end
function CheckSpecialDrop() return nil end
function CShapeGetHpTrs(character) return nil end
function GetRoguelikeNewLevelNatvInfo()   -- levels of a run, more than the longest battle fills
  local levels = {}
  for id = 1, 70 do levels[id] = { id = id, exp = math.min(5 * 2 ^ id, 160) } end
  return levels
end
ShootPlayerData, ShootMazeData, ShootData = ShootPlayerData or {}, ShootMazeData or {}, ShootData or {}
function ShootPlayerData.CheckCurFirstEnter() return true end
function ShootMazeData.GetInitialAbsorbItemRange() return 3 end
function ShootData.DceShootClientReportLog(level, event, node, seconds) end
