-- What the client asks about armies. The bands are those of the camera's heights.
function GetArmLodChangeModel() return "models/prefabs/army_far" end   -- stands for a player's army from afar
function GetArmLodChangeLevel() return 6, 7, 8 end   -- bands from which armies show no soldiers, monsters last
-- Below the second band armies show fewer soldiers, below the first still fewer.
function FormationLodLevel() return 0, 0 end
function CaculateArmScale()                          -- the armies' least and greatest scale in each band
  return { 1, 1, 1, 1, 1, 1, 1, 1, 1, 1.5, 1.5, 1.5, 1.5, 1.5, 1.5, 1.5, 1.5, 1.5 }
end
function GetArmTurnShowTime() return 30000 end       -- time in which an army turns: 100000 are a second
function GetArmTurnHildTime() return 30000 end
function QualityConfig.SimpleModeConfig(on) end

function IsCanDrag(uid, isArmy)                      -- not armies of others, on which a swipe may begin
  local army = isArmy and Client.ArmManager.Instance:GetArmy(uid)
  return not army or army.IsMyself
end
local sizes = { [101] = 1.6, [102] = 1, [103] = 2.5, [104] = 2, [105] = 2.5, [106] = 2, [107] = 2, [108] = 1.5 }   -- how far from a castle's centre shots hit it, by kind
function GetAttackSize(uid)
  local castle = Castles.Get(uid)
  return castle and sizes[castle.CastleType] or 3    -- how far from an army's centre shots hit it
end
function GetSkillRelation(attacker, caster) return 0 end   -- colour of a skill: green, red, white or blue, from 0 on
function GetPlaceMonsterArenaConfig() return { { 5, 2 } } end   -- ground of each kind of army, in steps of 4 units
function GlobalConfig.SoldierTypeEffect() return { [1] = "models/prefabs/fight_infantry" } end
