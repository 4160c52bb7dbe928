#include "client/shell/devtools/profiler_utils.h"

#include <cmath>
#include <ctime>

#include "client/core/ufile.h"
#include "engine/device/device.h"
#include "engine/frame/debug.h"
#include "engine/frame/time.h"
#include "engine/scene/scene.h"

namespace client {
namespace {

// Local time, with the hour of a 12-hour clock.
std::string TimeStamp() {
  std::time_t now = engine::Time::calendarNow();
  std::tm local{};
  localtime_r(&now, &local);
  char text[16];
  return {text, std::strftime(text, sizeof text, "%Y%m%d%I%M%S", &local)};
}

}  // namespace

void ProfilerUtils::BeginRecord() {
  LUA_STATIC(ProfilerUtils, BeginRecord);
  if (!profilerNodeObject) {
    Ref<engine::SceneObject> object = engine::createObject("#Profiler#");
    engine::keep(object);
    profilerNodeObject = object;
  }
  if (!_logBehaviours) _logBehaviours = profilerNodeObject->add<InternalBehaviour>();
  _logBehaviours->Begin();
}

void ProfilerUtils::EndRecord() {
  LUA_STATIC(ProfilerUtils, EndRecord);
  if (_logBehaviours) _logBehaviours->End();
}

ProfilerUtils::InternalBehaviour::InternalBehaviour() {
  LUA_CONSTRUCTOR(InternalBehaviour);
  join(engine::Pass::Update);
  join(engine::Pass::LateUpdate);
}

void ProfilerUtils::InternalBehaviour::Begin() {
  LUA_METHOD(Begin);
  if (_isRecord) return;
  m_DebugInfo = "<color=blue><size=40>开始记录Profiler日志</size></color>";
  _filePath = engine::device().persistentFolder + "/profiler_" + TimeStamp();
  engine::profiler() = {_filePath, true, true};
  _isRecord = true;
  _lastDeltaTime = 0;
}

void ProfilerUtils::InternalBehaviour::update() {
  LUA_METHOD(update);
  if (!_isRecord) return;
  _lastDeltaTime += engine::Time::delta();
  if (_lastDeltaTime >= MaxRecordTime) return End();
  int left = static_cast<int>(std::floor(MaxRecordTime - _lastDeltaTime));
  m_DebugInfo =
      "<color=blue><size=40>开始记录Profiler日志" + std::to_string(left) + "</size></color>";
}

void ProfilerUtils::InternalBehaviour::lateUpdate() {
  LUA_METHOD(lateUpdate);
  engine::DebugDisplay::label("<size=50>" + m_DebugInfo + "</size>");
}

// The next capture, which may begin in this very frame, gets a component of its own.
void ProfilerUtils::InternalBehaviour::End() {
  LUA_METHOD(End);
  engine::profiler().binaryLog = false;
  m_DebugInfo = "记录完毕";
  _isRecord = false;
  engine::destroy(Ref(this));
  _logBehaviours = none;
}

void ProfilerUtils::InternalBehaviour::onDestroy() {
  LUA_METHOD(onDestroy);
  if (!_isRecord) return;
  engine::profiler().binaryLog = false;
  _isRecord = false;
}

Bytes ProfilerUtils::InternalBehaviour::ReadFile() {
  LUA_STATIC(InternalBehaviour, ReadFile);
  std::string file = _filePath + ".raw";
  std::optional<Bytes> capture = UFile::ReadFile(file, FileShare::ReadWrite);
  if (!capture) throw FileNotFound("There is no capture " + file);
  return *capture;
}

}  // namespace client
