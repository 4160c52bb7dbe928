/*
 * Converts particles into the space of their batch on a background thread. A buffer goes from
 * Give() through given_ to Run(), which converts it and lays it into ready_, where Take() fetches
 * it by group. Spaces and places must be set before the conversion reads them, since a group
 * without a space gets its buffer back empty. One mutex guards the queues and tables, but isn't
 * held during the conversion itself.
 */
#include "client/presentation/effects/particle_worker.h"

#include "engine/base/log.h"

namespace client {

using engine::Mat4;
using engine::Particle;

LUA_EXPOSE(CalData);

namespace {

template <class Table>
typename Table::mapped_type Find(const Table& table, int key) {
  auto found = table.find(key);
  return found == table.end() ? typename Table::mapped_type() : found->second;
}

}  // namespace

// thread_ is the last member, so the lock, queues and tables exist before Run() can touch them.
ParticleWorker::ParticleWorker() : thread_([this] { Run(); }) {}

ParticleWorker::~ParticleWorker() {
  {
    // Setting ends_ under the lock keeps Run() from missing the wake-up between its test and its
    // sleep. Buffers still queued are dropped, while one in work is finished before the join
    // returns.
    std::lock_guard held(lock_);
    ends_ = true;
  }
  change_.notify_all();
  thread_.join();
}

void ParticleWorker::Run() {
  std::unique_lock held(lock_);
  while (true) {
    change_.wait(held, [this] { return ends_ || !given_.empty(); });
    if (ends_) return;
    Ref<CalData> buffer = std::move(given_.front());
    given_.pop_front();
    works_ = true;
    // Convert() locks the same mutex in SpaceOf() and PlaceOf(), so holding it here would block
    // the thread forever.
    held.unlock();
    engine::guarded("ParticleWorker", [&] { Convert(*buffer); });
    held.lock();
    ready_[buffer->Key] = buffer;
    works_ = false;
    if (given_.empty()) change_.notify_all();
  }
}

void ParticleWorker::Convert(CalData& buffer) const {
  buffer.Space = SpaceOf(buffer.Key);
  if (buffer.Space == Mat4()) {  // the group was dissolved meanwhile
    buffer.AliveCount = 0;
    return;
  }
  PSTransformData place;
  Mat4 toBatch;
  for (int i = 0; i < buffer.AliveCount; ++i) {
    int member = buffer.PSHashCode[i];
    // A place is looked up once per run of equal members: codes 7, 7, 9 need two lookups. Unsorted
    // codes give the same result with more lookups.
    if (i == 0 || member != buffer.PSHashCode[i - 1]) {
      place = PlaceOf(member);
      // The right factor applies first: from the member into the world, then into the batch.
      toBatch = buffer.Space * place.LocalToWorldMaxtrix;
      if (buffer.IsSimulateLocal && place.LocalToWorldMaxtrix == Mat4()) {
        engine::Log::info("ThreadUpdate GetLTWMatrix4X4 is invalidate");
      }
    }
    Particle& particle = buffer.PsDatas[i];
    if (buffer.IsSimulateLocal && !(place.LocalToWorldMaxtrix == Mat4())) {
      particle.position = engine::transformPoint(toBatch, particle.position);
    }
    if (buffer.IsMeshPs) {
      particle.angles =
          engine::toEuler(place.TranformRotation * engine::fromEuler(particle.angles));
    }
  }
}

void ParticleWorker::Give(const Ref<CalData>& buffer) {
  {
    std::lock_guard held(lock_);
    given_.push_back(buffer);
  }
  change_.notify_all();
}
void ParticleWorker::PutBack(const Ref<CalData>& buffer) {
  std::lock_guard held(lock_);
  ready_[buffer->Key] = buffer;
}
Ref<CalData> ParticleWorker::Take(int group) {
  std::lock_guard held(lock_);
  // Extracting removes the entry, so a buffer is handed out once and then belongs to the caller
  // alone.
  auto found = ready_.extract(group);
  return found ? std::move(found.mapped()) : none;
}
bool ParticleWorker::HasReady() const {
  std::lock_guard held(lock_);
  return !ready_.empty();
}

void ParticleWorker::Finish() {
  std::unique_lock held(lock_);
  // works_ counts here because a buffer in conversion is neither in given_ nor in ready_.
  change_.wait(held, [this] { return !works_ && given_.empty(); });
}

void ParticleWorker::SetSpace(int group, const Mat4& worldToLocal) {
  std::lock_guard held(lock_);
  spaces_[group] = worldToLocal;
}
void ParticleWorker::SetPlace(int member, const PSTransformData& place) {
  std::lock_guard held(lock_);
  places_[member] = place;
}
void ParticleWorker::ForgetSpace(int group) {
  std::lock_guard held(lock_);
  spaces_.erase(group);
}
void ParticleWorker::ForgetPlace(int member) {
  std::lock_guard held(lock_);
  places_.erase(member);
}
Mat4 ParticleWorker::SpaceOf(int group) const {
  std::lock_guard held(lock_);
  return Find(spaces_, group);
}
PSTransformData ParticleWorker::PlaceOf(int member) const {
  std::lock_guard held(lock_);
  return Find(places_, member);
}

}  // namespace client
