/*
 * Fills and resets the records of a running script, and makes them and their enums known to Lua. A
 * trigger holds a model, and the model holds the nodes whose two flags tell how far an event has
 * come. Running an event again means clearing these flags through the model.
 */
#include "client/shooter/script/map_event_records.h"

namespace client::Vorn::ShootingGame {

LUA_EXPOSE(MapEventTriggerScirptObj);

LUA_EXPOSE(EMapEventTriggerType);
LUA_EXPOSE(EMapEventRunType);
LUA_EXPOSE(EBubbleDirection);
LUA_EXPOSE(EProgressType);
LUA_EXPOSE(ECameraOperation);
LUA_EXPOSE(EMapEventDoType);

MapEventNode::MapEventNode(EMapEventDoType doEvent, const Args& eveParams)
    : doEvent(doEvent), eveParams(eveParams) {
  LUA_CONSTRUCTOR(MapEventNode, doEvent, eveParams);
}
// Clears both flags, so a node with a new task counts as not yet begun.
void MapEventNode::SetData(EMapEventDoType doType, const Args& params) {
  LUA_METHOD(SetData, doType, params);
  doEvent = doType;
  eveParams = params;
  isStart = isComplete = false;
}

MapEventModel::MapEventModel(const std::vector<Ref<MapEventNode>>& nodes, int weight,
                             EMapEventRunType runType, const std::string& triggerImagePath,
                             bool canInterrupt, bool canRepeat, const std::string& clickAudioPath)
    : runType(runType),
      weight(weight),
      triggerImagePath(triggerImagePath),
      clickAudioPath(clickAudioPath),
      canInterrupt(canInterrupt),
      canRepeat(canRepeat) {
  LUA_CONSTRUCTOR(MapEventModel, nodes, weight, runType, triggerImagePath, canInterrupt, canRepeat,
                  clickAudioPath);
  // The model shares these nodes with whoever made them, so a flag set from outside shows up here.
  for (const auto& node : nodes) this->nodes->push_back(node);
}
void MapEventModel::Reset() {
  LUA_METHOD(Reset);
  // With no nodes the range is 0 to -1, and nothing happens.
  ResetPartNodes(0, static_cast<int>(nodes->size()) - 1);
}
void MapEventModel::ResetPartNodes(int start, int end) {
  LUA_METHOD(ResetPartNodes, start, end);
  // Bounds outside the list are cut off: with 5 nodes, -2 to 9 resets nodes 0 to 4, and 3 to 1
  // resets none.
  for (int i = std::max(start, 0); i <= end && i < static_cast<int>(nodes->size()); ++i) {
    // This is a reference into the list, so the assignment below replaces the entry itself.
    Ref<MapEventNode>& node = (*nodes)[i];
    // The end of the step's last run may still come, and would complete it in the next run, too. So
    // a new step takes its place.
    if (node->isStart && !node->isComplete)
      node = New<MapEventNode>(node->doEvent, node->eveParams);
    node->isStart = node->isComplete = false;
  }
}

MapEventTrigger::MapEventTrigger(int eventId, EMapEventTriggerType triggerType,
                                 const Ref<MapEventModel>& model)
    : eventId(eventId), triggerType(triggerType), model(model) {
  LUA_CONSTRUCTOR(MapEventTrigger, eventId, triggerType, model);
}
void MapEventTrigger::SetTriggerParams(const Args& params) {
  LUA_METHOD(SetTriggerParams, params);
  triggerParams = params;
}

// The model is shared, not copied, so progress in its nodes is seen by each holder of that model.
MapEventObj::MapEventObj(int eventId, const Ref<MapEventModel>& model)
    : eventId(eventId), model(model) {
  LUA_CONSTRUCTOR(MapEventObj, eventId, model);
}

REGISTER_TYPE(MapEventTriggerScirptObj);

}  // namespace client::Vorn::ShootingGame
