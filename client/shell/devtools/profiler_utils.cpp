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

// Local time for a file's name, with the hour of a 12-hour clock.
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
  if (!profilerNodeObject) profilerNodeObject = engine::createKept("#Profiler#");
  if (!logBehaviours_) logBehaviours_ = profilerNodeObject->add<InternalBehaviour>();
  logBehaviours_->Begin();
}

void ProfilerUtils::EndRecord() {
  LUA_STATIC(ProfilerUtils, EndRecord);
  if (logBehaviours_) logBehaviours_->End();
}

ProfilerUtils::InternalBehaviour::InternalBehaviour() {
  LUA_CONSTRUCTOR(InternalBehaviour);
  join(engine::Pass::Update);
  join(engine::Pass::LateUpdate);
}

void ProfilerUtils::InternalBehaviour::Begin() {
  LUA_METHOD(Begin);
  if (isRecord_) return;
  m_DebugInfo = "<color=blue><size=40>开始记录Profiler日志</size></color>";
  filePath_ = engine::device().persistentFolder + "/profiler_" + TimeStamp();
  engine::profiler() = {filePath_, true, true};
  isRecord_ = true;
  lastDeltaTime_ = 0;
}

void ProfilerUtils::InternalBehaviour::update() {
  LUA_METHOD(update);
  if (!isRecord_) return;
  lastDeltaTime_ += engine::Time::delta();
  if (lastDeltaTime_ >= MaxRecordTime) return End();
  int left = static_cast<int>(std::floor(MaxRecordTime - lastDeltaTime_));
  m_DebugInfo =
      "<color=blue><size=40>开始记录Profiler日志" + std::to_string(left) + "</size></color>";
}

void ProfilerUtils::InternalBehaviour::lateUpdate() {
  LUA_METHOD(lateUpdate);
  engine::DebugDisplay::label("<size=50>" + m_DebugInfo + "</size>");
}

// Ends the capture. The next one, which may begin in this very frame, gets a component of its own.
void ProfilerUtils::InternalBehaviour::End() {
  LUA_METHOD(End);
  engine::profiler().binaryLog = false;
  m_DebugInfo = "记录完毕";
  isRecord_ = false;
  engine::destroy(Ref(this));
  logBehaviours_ = none;
}

void ProfilerUtils::InternalBehaviour::onDestroy() {
  LUA_METHOD(onDestroy);
  if (!isRecord_) return;
  engine::profiler().binaryLog = false;
  isRecord_ = false;
}

Bytes ProfilerUtils::InternalBehaviour::ReadFile() {
  LUA_STATIC(InternalBehaviour, ReadFile);
  std::string file = filePath_ + ".raw";
  std::optional<Bytes> capture = UFile::ReadFile(file, FileShare::ReadWrite);
  if (!capture) throw FileNotFound("There is no capture " + file);
  return *capture;
}

}  // namespace client
