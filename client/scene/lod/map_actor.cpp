/*
 * Converts the kinds of map objects between their stored and their live form, and builds the
 * tables to find them. Before writing, the mixed list of behaviours is split into one list per
 * type plus _IndexList, and after reading it is joined again in the same order. InitRunTimeData
 * then enters the kinds by id and name, and their levels by height point. Lookups through
 * GetMapActorInfo and GetMapActorInfoById use those tables once filled and search the lists
 * before, while lookups by place go straight to the lists.
 */
#include "client/scene/lod/map_actor.h"

#include "client/core/logger.h"
#include "engine/base/log.h"
#include "engine/base/record.h"

namespace client {
namespace {

// An index outside the list gives none, so the -1 of IndexOf can be passed in unchecked.
template <class Item>
Ref<Item> At(const std::vector<Ref<Item>>& list, int index) {
  bool fits = index >= 0 && static_cast<size_t>(index) < list.size();
  return fits ? list[static_cast<size_t>(index)] : Ref<Item>();
}

// Finds the first match by a linear search through the given field. Each item is dereferenced, so
// the list may not hold empty references.
template <class Item, class Value>
int IndexOf(const std::vector<Ref<Item>>& list, Value Item::*field, const Value& value) {
  auto valueOf = [field](const Ref<Item>& item) -> const Value& { return (*item).*field; };
  auto found = std::ranges::find(list, value, valueOf);
  return found == list.end() ? -1 : static_cast<int>(found - list.begin());
}

template <class Table, class Item>
void Add(Table& table, const char* tableName, const typename Table::key_type& key, int id,
         const Ref<Item>& item) {
  // emplace leaves an existing entry alone, so a duplicate changes nothing but the log.
  if (table.emplace(key, item).second) return;
  Logger::LogError(std::string("MapActor.InitRunTimeData ") + tableName +
                   " already contains:" + std::to_string(id));
}

}  // namespace

// Behaviours of the types SCALE, REPLACE, SCALE become two entries in _LCScale, one in _LCReplace,
// and the pairs (SCALE, 0), (REPLACE, 0), (SCALE, 1) in _IndexList. The lists are mutable because
// writing works on a const object, and they are cleared first so that a second write doesn't
// append to them.
void MapActorInfo::beforeWrite() const {
  LUA_METHOD(beforeWrite);
  _LCScale.clear();
  _LCReplace.clear();
  _LCVisible.clear();
  _LCNone.clear();
  _IndexList.clear();
  for (const Ref<LodChangeBehaviour>& behaviour : LCBehaviour) {
    auto store = [&](auto& list) {
      using Kind = typename std::remove_reference_t<decltype(list)>::value_type::Target;
      _IndexList.push_back(static_cast<int>(behaviour->LCBEnum()));
      // Taken before the push, the size of the list is the place that the behaviour is about to
      // get.
      _IndexList.push_back(static_cast<int>(list.size()));
      list.push_back(refCast<Kind>(behaviour));
    };
    switch (behaviour->LCBEnum()) {
      case LodChangeBehaviourEnum::NONE: store(_LCNone); break;
      case LodChangeBehaviourEnum::SCALE: store(_LCScale); break;
      case LodChangeBehaviourEnum::REPLACE: store(_LCReplace); break;
      case LodChangeBehaviourEnum::VISIBLE: store(_LCVisible); break;
    }
  }
}

// The stored behaviour of a kind at a place of that kind's list; none for a wrong place.
Ref<LodChangeBehaviour> MapActorInfo::Stored(int kind, int place) const {
  LUA_METHOD(Stored, kind, place);
  switch (static_cast<LodChangeBehaviourEnum>(kind)) {
    case LodChangeBehaviourEnum::NONE: return At(_LCNone, place);
    case LodChangeBehaviourEnum::SCALE: return At(_LCScale, place);
    case LodChangeBehaviourEnum::REPLACE: return At(_LCReplace, place);
    case LodChangeBehaviourEnum::VISIBLE: return At(_LCVisible, place);
  }
  return none;
}

std::string MapActorInfo::slip() const {
  LUA_METHOD(slip);
  // Comparing i + 1 leaves out an unpaired last number and also copes with an empty list, where
  // size() - 1 would wrap around.
  for (size_t i = 0; i + 1 < _IndexList.size(); i += 2) {
    if (!Stored(_IndexList[i], _IndexList[i + 1]))
      return "the pair " + std::to_string(_IndexList[i]) + ", " +
             std::to_string(_IndexList[i + 1]) + " of _IndexList leads to no behaviour";
  }
  const size_t stored = _LCNone.size() + _LCScale.size() + _LCReplace.size() + _LCVisible.size();
  // Each behaviour needs two numbers, so three stored behaviours with fewer than six numbers mean
  // that at least one is never reached.
  if (_IndexList.size() < 2 * stored) return "its _IndexList leaves out some behaviours";
  auto isUnseen = [](const auto& scale) { return scale && scale->Min == 0 && scale->Max == 0; };
  // all_of is true for an empty list, so a kind without scales has to be ruled out first. One
  // scale that isn't 0 to 0 is enough to pass.
  return !_LCScale.empty() && std::ranges::all_of(_LCScale, isUnseen)
             ? "nobody sees it where its _LCScale has the scale 0"
             : "";
}

void MapActorInfo::afterRead() {
  LUA_METHOD(afterRead);
  LCBehaviour.clear();
  for (size_t i = 0; i + 1 < _IndexList.size(); i += 2) {
    // A pair that leads nowhere is skipped, and the others keep their order.
    if (auto behaviour = Stored(_IndexList[i], _IndexList[i + 1])) LCBehaviour.push_back(behaviour);
  }
  // The typed lists can go only after the loop, since Stored reads them. LCBehaviour holds the
  // behaviours from here on.
  _LCScale.clear();
  _LCReplace.clear();
  _LCVisible.clear();
  _LCNone.clear();
  _IndexList.clear();
}

void MapActor::InitRunTimeData() {
  LUA_METHOD(InitRunTimeData);
  RunTimeDic.clear();
  RunTimeNameDic.clear();
  RunTimeEmptyDic.clear();
  RunTimeEmptyNameDic.clear();
  PreloadActorCount = 0;
  for (size_t i = 0; i < MapActorInfos.size(); ++i) {
    AddKind(MapActorInfos[i], static_cast<int>(i));
  }
  for (size_t i = 0; i < MapEmptyActors.size(); ++i) {
    const Ref<MapEmptyActor>& empty = MapEmptyActors[i];
    // Set before the entry is added, because the id is the table's key. An id taken from the place
    // can clash with one given explicitly, and then the earlier entry stays.
    if (empty->Id == -1) empty->Id = static_cast<int>(i);
    Add(RunTimeEmptyDic, "RunTimeEmptyDic", empty->Id, empty->Id, empty);
    Add(RunTimeEmptyNameDic, "RunTimeEmptyNameDic", empty->Name, empty->Id, empty);
  }
}

void MapActor::AddKind(const Ref<MapActorInfo>& info, int index) {
  LUA_METHOD(AddKind, info, index);
  if (info->IsNeedPreload) ++PreloadActorCount;
  if (info->Id == -1) info->Id = index;
  Add(RunTimeDic, "RunTimeDic", info->Id, info->Id, info);
  Add(RunTimeNameDic, "RunTimeNameDic", info->ATypeName, info->Id, info);
  AddLodResLv(info);
}

// Enters the levels of a kind by height point. An entry whose point is taken already
// gets its place in the list for a point.
void MapActor::AddLodResLv(const Ref<MapActorInfo>& info) {
  LUA_METHOD(AddLodResLv, info);
  auto [levels, isNew] = lodResLvs_.try_emplace(info->Id);
  // A kind whose id is already entered keeps its first levels, whether a duplicate or a second run
  // of InitRunTimeData brings it here.
  if (!isNew) return;
  for (size_t i = 0; i < info->LodResChangeHPDatas.size(); ++i) {
    // A reference, so that a changed point is also written back to the kind's own list.
    LodResChangeHP& point = info->LodResChangeHPDatas[i];
    if (levels->second.emplace(point.Id, point.LodLv).second) continue;
    // With points 0, 5 and 5, the third entry has index 2 and moves to point 2, with a warning. If
    // 2 were taken as well, the entry would be left out of the table and logged as an error.
    point.Id = static_cast<int>(i);
    bool fits = levels->second.emplace(point.Id, point.LodLv).second;
    std::string problem =
        "MapActor:" + std::to_string(info->Id) + " has two same lodHeightPoints, to modity it";
    fits ? Logger::LogWarning(problem) : Logger::LogError(problem);
  }
}

Ref<MapActorInfo> MapActor::GetMapActorInfo(const std::string& name) const {
  LUA_METHOD(GetMapActorInfo, name);
  // Without tables a miss isn't logged: GetMapActorIndex gives -1, and the lookup by index turns
  // that into none.
  if (RunTimeNameDic.empty()) return GetMapActorInfoByIndex(GetMapActorIndex(name));
  if (auto found = RunTimeNameDic.find(name); found != RunTimeNameDic.end()) return found->second;
  engine::Log::errorOnce("MapActor.GetMapActorInfo failed:" + name);
  return none;
}

Ref<MapActorInfo> MapActor::GetMapActorInfoById(int id) const {
  LUA_METHOD(GetMapActorInfoById, id);
  // Before the tables are filled, a kind stored with the id -1 can't be found by its place here,
  // since InitRunTimeData is what gives it that id.
  if (RunTimeDic.empty()) return At(MapActorInfos, IndexOf(MapActorInfos, &MapActorInfo::Id, id));
  auto found = RunTimeDic.find(id);
  return found == RunTimeDic.end() ? none : found->second;
}

Ref<MapActorInfo> MapActor::GetMapActorInfoByIndex(int index) const {
  LUA_METHOD(GetMapActorInfoByIndex, index);
  return At(MapActorInfos, index);
}

Ref<MapEmptyActor> MapActor::GetEmptyMapActorById(int id) const {
  LUA_METHOD(GetEmptyMapActorById, id);
  // Searches the list even when RunTimeEmptyDic is filled. Of two equal ids the first one is
  // found, as in the table.
  return At(MapEmptyActors, IndexOf(MapEmptyActors, &MapEmptyActor::Id, id));
}

Ref<MapEmptyActor> MapActor::GetEmptyMapActorByIndex(int index) const {
  LUA_METHOD(GetEmptyMapActorByIndex, index);
  return At(MapEmptyActors, index);
}

std::string MapActor::GetMapActorPrefabName(int index) const {
  LUA_METHOD(GetMapActorPrefabName, index);
  Ref<MapActorInfo> info = GetMapActorInfoByIndex(index);
  return info ? info->PrefabName : "";
}

int MapActor::GetMapActorIndex(const std::string& name) const {
  LUA_METHOD(GetMapActorIndex, name);
  return IndexOf(MapActorInfos, &MapActorInfo::ATypeName, name);
}
int MapActor::GetMapActorIndexByPrefabName(const std::string& name) const {
  LUA_METHOD(GetMapActorIndexByPrefabName, name);
  return IndexOf(MapActorInfos, &MapActorInfo::PrefabName, name);
}
int MapActor::GetEmptyActorIndex(const std::string& name) const {
  LUA_METHOD(GetEmptyActorIndex, name);
  return IndexOf(MapEmptyActors, &MapEmptyActor::Name, name);
}

bool MapActor::IsExist(int id, bool isEmpty) const {
  LUA_METHOD(IsExist, id, isEmpty);
  // Asks the tables alone, so before InitRunTimeData the answer is false for every id.
  return isEmpty ? RunTimeEmptyDic.contains(id) : RunTimeDic.contains(id);
}

bool MapActor::IsContainSameActor(const Ref<MapActorInfo>& info) const {
  LUA_METHOD(IsContainSameActor, info);
  // Compares the model's name and not the id, so a kind that is itself in the list counts as
  // contained.
  return info && GetMapActorIndexByPrefabName(info->PrefabName) >= 0;
}

std::map<int, LodResChangeLODLV> MapActor::GetMapActorLodResLv(int mapActorId) const {
  LUA_METHOD(GetMapActorLodResLv, mapActorId);
  auto found = lodResLvs_.find(mapActorId);
  // An unknown kind and one without height points both give an empty map, and IsExist tells them
  // apart. The caller gets a copy, which later changes to the table don't reach.
  if (found == lodResLvs_.end()) return {};
  return found->second;
}

LUA_EXPOSE(MapActorInfo);
REGISTER_TYPE(MapActorInfo);
LUA_EXPOSE(MapEmptyActor);
REGISTER_TYPE(MapEmptyActor);
REGISTER_TYPE(MapActor);

}  // namespace client
