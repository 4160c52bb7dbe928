/*
 * Declares plain records for levels, their properties and the actors placed in them. Each type
 * lists its members a second time for Boost.Describe, so a new field stays invisible to code that
 * walks the description until it is added there, too.
 */
#pragma once
#include "client/scene/lod/map_actor.h"
#include "client/world/map/toolkit/map_layer.h"

namespace client {

// How the map's tools describe levels. The client reads none of this.
struct LevelProperty {
  std::vector<std::string> ElementValues;
};
BOOST_DESCRIBE_STRUCT(LevelProperty, (), (ElementValues))

struct Level {
  LevelProperty LvProperty;
  int Id = 0;
};
BOOST_DESCRIBE_STRUCT(Level, (), (LvProperty, Id))

class LevelConfig : public engine::Record {
 public:
  std::vector<Level> Levels;
  BOOST_DESCRIBE_CLASS(LevelConfig, (engine::Record), (Levels), (), ())
};

class LevelActorConfig : public engine::Record {
 public:
  std::vector<Ref<MapEmptyActor>> LevelEmptyActors;
  std::vector<int> AlreadyPlant;
  std::vector<std::string> EmptyActorNames;
  int MapNum = 0;
  // The last list is the one for private members, which is why _isInit stands there and not beside
  // the public fields.
  BOOST_DESCRIBE_CLASS(LevelActorConfig, (engine::Record),
                       (LevelEmptyActors, AlreadyPlant, EmptyActorNames, MapNum), (), (_isInit))

 private:
  bool _isInit = false;
};

class LevelEditorConfig : public engine::Record {
 public:
  std::vector<int> ActorId;
  std::vector<Ref<engine::Template>> ActorPrefab;
  BOOST_DESCRIBE_CLASS(LevelEditorConfig, (engine::Record), (ActorId, ActorPrefab), (), ())
};

// The macro defines the enum and describes it in one go, so it needs no separate description. The
// values count up from All = 0 to Server = 2.
BOOST_DEFINE_ENUM_CLASS(ElementType, All, Client, Server)

struct LevelPropertyDefine {
  std::string Name;
  ElementType EType = ElementType::All;
};
BOOST_DESCRIBE_STRUCT(LevelPropertyDefine, (), (Name, EType))

class LevelPropertyDefineConfig : public engine::Record {
 public:
  std::vector<LevelPropertyDefine> Defines;
  BOOST_DESCRIBE_CLASS(LevelPropertyDefineConfig, (engine::Record), (Defines), (), ())
};

class DemoActor : public MapEmptyActor {
 public:
  Ref<engine::Template> Prefab;
  BOOST_DESCRIBE_CLASS(DemoActor, (MapEmptyActor), (Prefab), (), ())
};

}  // namespace client
