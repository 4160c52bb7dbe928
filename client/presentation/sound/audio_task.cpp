/*
 * Registers both component types and joins AudioTask to the update pass, though its start and
 * update do no work.
 */
#include "client/presentation/sound/audio_task.h"

#include "engine/base/record.h"

namespace client {

LUA_EXPOSE(AudioManagerComponent);

AudioTask::AudioTask() {
  LUA_CONSTRUCTOR(AudioTask);
  join(engine::Pass::Update);
}

void AudioTask::start() { LUA_METHOD(start); }

void AudioTask::update() { LUA_METHOD(update); }

REGISTER_TYPE(AudioTask);
REGISTER_TYPE(AudioManagerComponent);

}  // namespace client
