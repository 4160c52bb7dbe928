/*
 * Plain data with hardly any behaviour: formations with their points, the prefab and scale for a
 * type of army, and texts by id. The three Record classes are the outer tables, and the other
 * types are their entries. BOOST_DESCRIBE lists the fields for reflection, so a new field has to
 * be added there too, or code that walks the descriptions won't see it.
 */
#pragma once
#include <string>
#include <vector>

#include "client/battle/armies/arm_type.h"
#include "engine/assets/asset.h"
#include "engine/assets/template.h"
#include "engine/math/math.h"

namespace client {

// Tables of older content and of its tools. The rules may read them; armies stand by
// those in formations.h.

struct PositionParam {
  int StandId = 0, RoleId = 0, TypeId = 0;
  float FlyHeight = 0;
  int DeathId = 0;
};
BOOST_DESCRIBE_STRUCT(PositionParam, (), (StandId, RoleId, TypeId, FlyHeight, DeathId))

class FormationData : public Object {
 public:
  void SortDeath();  // sorts the points by the order in which their soldiers fall
  // Returns a copy, so changes to it don't reach the table.
  std::vector<PositionParam> GetPointsByType(Format type) const;

  int Id = 0;
  std::string Name;
  engine::Vec3 boxColliderOffect, boxColliderSize;
  engine::Vec3 boxColliderLodOffect, boxColliderLodSize;
  engine::Vec3 boxColliderLodestOffect, boxColliderLodestSize;
  int creatType = 0;
  float scale = 0;
  std::vector<PositionParam> PositionParams, PositionLod, PositionLodest;
  BOOST_DESCRIBE_CLASS(FormationData, (Object),
                       (Id, Name, boxColliderOffect, boxColliderSize, boxColliderLodOffect,
                        boxColliderLodSize, boxColliderLodestOffect, boxColliderLodestSize,
                        creatType, scale, PositionParams, PositionLod, PositionLodest),
                       (), ())
};

struct FormationMoveParam {
  float MoveSpeed = 0, RotationSpeed = 0;
};
BOOST_DESCRIBE_STRUCT(FormationMoveParam, (), (MoveSpeed, RotationSpeed))

class FormationConfig : public engine::Record {
 public:
  // Held by reference, so SortDeath on an entry reorders it for everyone who shares it.
  std::vector<Ref<FormationData>> _formationData;
  FormationMoveParam MoveParam;
  BOOST_DESCRIBE_CLASS(FormationConfig, (engine::Record), (_formationData, MoveParam), (), ())
};

struct ArmData {
  int Type = 0;
  Ref<engine::Template> Prefab;
  // Starts at 1, unlike FormationData::scale, which starts at 0.
  float Scale = 1;
};
BOOST_DESCRIBE_STRUCT(ArmData, (), (Type, Prefab, Scale))

class ArmConfig : public engine::Record {
 public:
  std::vector<ArmData> ArmDatas;
  BOOST_DESCRIBE_CLASS(ArmConfig, (engine::Record), (ArmDatas), (), ())
};

struct DesGroup {
  int id = 0;
  std::string des;
};
BOOST_DESCRIBE_STRUCT(DesGroup, (), (id, des))

class FormationNewDes : public engine::Record {
 public:
  // Plain lists, not maps: nothing here keeps an id from occurring twice.
  std::vector<DesGroup> foramtDes, groupDes;
  BOOST_DESCRIBE_CLASS(FormationNewDes, (engine::Record), (foramtDes, groupDes), (), ())
};

}  // namespace client
