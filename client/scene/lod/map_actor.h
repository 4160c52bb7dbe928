#pragma once
#include <map>
#include <unordered_map>
#include <vector>

#include "client/scene/lod/lod_change_behaviour.h"
#include "engine/assets/asset.h"

namespace client {

// Which of its models a map object shows.
BOOST_DEFINE_ENUM_CLASS(LodResChangeLODLV, Defualt, LODLV1, LODLV2)

// The model that a kind shows from height point `Id` on.
struct LodResChangeHP {
  int Id = 0;
  LodResChangeLODLV LodLv = LodResChangeLODLV::Defualt;
};
BOOST_DESCRIBE_STRUCT(LodResChangeHP, (), (Id, LodLv))

// One kind of objects that stand on the world map.
class MapActorInfo : public Object {
 public:
  // The stored form keeps a list for each type of behaviour, and their common order.
  void beforeWrite() const;
  std::string slip() const;
  void afterRead();

  std::string ATypeName;  // the kind's own name
  std::string _layerName;
  std::string PrefabName;                            // the name of the kind's model
  std::vector<Ref<LodChangeBehaviour>> LCBehaviour;  // one behaviour for each band
  int Id = -1;                // the kind's id; -1 means its place in the list
  bool IsAnimActor = false;   // whether objects of this kind move about
  bool IsFogHide = false;     // whether the fog hides objects of this kind
  bool IsBlockActor = false;  // whether nobody may build where such objects stand
  // Whether objects of this kind are made before the world opens, and from which weight on there
  // are more of them.
  bool IsNeedPreload = false;
  float PreloadWeight = 0;
  std::vector<LodResChangeHP> LodResChangeHPDatas;

  static constexpr std::string_view notStored[] = {"LCBehaviour"};
  BOOST_DESCRIBE_CLASS(MapActorInfo, (Object),
                       (ATypeName, _layerName, PrefabName, LCBehaviour, Id, IsAnimActor, IsFogHide,
                        IsBlockActor, IsNeedPreload, PreloadWeight, LodResChangeHPDatas),
                       (), (_LCScale, _LCReplace, _LCVisible, _LCNone, _IndexList))

 private:
  Ref<LodChangeBehaviour> Stored(int kind, int place) const;

  mutable std::vector<Ref<LodChangeScale>> _LCScale;
  mutable std::vector<Ref<LodChangeReplace>> _LCReplace;
  mutable std::vector<Ref<LodChangeVisible>> _LCVisible;
  mutable std::vector<Ref<LodChangeBehaviour>> _LCNone;
  // For each behaviour its type, then its place in that type's list.
  mutable std::vector<int> _IndexList;
};

// A kind without a model: a place that the rules fill.
class MapEmptyActor : public Object {
 public:
  std::string Name;
  int Id = -1;  // the kind's id; -1 means its place in the list
  std::string UserData;
  int Size = 0;
  BOOST_DESCRIBE_CLASS(MapEmptyActor, (Object), (Name, Id, UserData, Size), (), ())
};

// All kinds of objects on the world map.
class MapActor : public engine::Record {
 public:
  // Fills the tables. Of two kinds with the same id or name the first one counts.
  void InitRunTimeData();

  // Kinds by name, id or place. Before the tables are filled, these search the lists.
  Ref<MapActorInfo> GetMapActorInfo(const std::string& name) const;  // finds a kind by its own name
  Ref<MapActorInfo> GetMapActorInfoById(int id) const;
  Ref<MapActorInfo> GetMapActorInfoByIndex(int index) const;
  Ref<MapEmptyActor> GetEmptyMapActorById(int id) const;
  Ref<MapEmptyActor> GetEmptyMapActorByIndex(int index) const;
  std::string GetMapActorPrefabName(int index) const;

  // Places of kinds in the lists; -1 for none.
  int GetMapActorIndex(const std::string& name) const;
  int GetMapActorIndexByPrefabName(const std::string& name) const;
  int GetEmptyActorIndex(const std::string& name) const;

  bool IsExist(int id, bool isEmpty) const;
  bool IsContainSameActor(const Ref<MapActorInfo>& info) const;  // whether a kind has that model
  // The kind's model from each height point on; empty when one model holds for all.
  std::map<int, LodResChangeLODLV> GetMapActorLodResLv(int mapActorId) const;

  std::vector<Ref<MapActorInfo>> MapActorInfos;
  std::vector<Ref<MapEmptyActor>> MapEmptyActors;
  float AnimMoveRadius = 4;  // how far moving objects stray
  std::unordered_map<int, Ref<MapActorInfo>> RunTimeDic;
  std::unordered_map<std::string, Ref<MapActorInfo>> RunTimeNameDic;
  std::unordered_map<int, Ref<MapEmptyActor>> RunTimeEmptyDic;
  std::unordered_map<std::string, Ref<MapEmptyActor>> RunTimeEmptyNameDic;
  int PreloadActorCount = 0;  // number of kinds of which some are made ahead

  static constexpr std::string_view notStored[] = {"PreloadActorCount"};
  BOOST_DESCRIBE_CLASS(MapActor, (engine::Record),
                       (MapActorInfos, MapEmptyActors, AnimMoveRadius, RunTimeDic, RunTimeNameDic,
                        RunTimeEmptyDic, RunTimeEmptyNameDic, PreloadActorCount),
                       (), ())

 private:
  void AddKind(const Ref<MapActorInfo>& info, int index);
  void AddLodResLv(const Ref<MapActorInfo>& info);

  // The models of kinds, by kind and height point.
  std::unordered_map<int, std::map<int, LodResChangeLODLV>> lodResLvs_;
};

}  // namespace client
