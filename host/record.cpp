/*
 * Writes what frames show and sound into one text file with tabs between the columns. Passes and
 * effects are collected by addFrame() after each frame, while sounds and videos add their rows
 * from listeners as they happen. Both ways share one stream, which addFrame() flushes.
 */
#include "host/record.h"

#include <boost/algorithm/string/join.hpp>

#include "client/core/game_define.h"
#include "client/presentation/effects/effect_mngr.h"
#include "engine/base/log.h"
#include "engine/frame/time.h"
#include "engine/media/sounds.h"
#include "engine/media/video.h"
#include "engine/pipeline/rendering.h"
#include "engine/scene/scene_object.h"
#include "host/options.h"

namespace host {

using engine::Ref;
using engine::SceneObject;

namespace {

// Each kind of row has columns of its own, so the file starts with four header lines; the second
// column tells the kinds apart.
constexpr const char* columns =
    "frame\tpass\tcamera\tname\ttarget\tdraws\n"
    "frame\tsound\tstarts or stops\tclip\tsource\tplace\tmixer group\n"
    "frame\teffect\tcomes or goes\tmodel\tplace\n"
    "frame\tvideo\tstarts or stops\tfile\n";

std::string orDash(const std::string& text) { return text.empty() ? "-" : text; }

// Commas keep a place within a single column.
std::ostream& operator<<(std::ostream& file, const engine::Vec3& place) {
  return file << place.x << ", " << place.y << ", " << place.z;
}

void addSound(std::ostream& file, const engine::SoundEvent& sound) {
  file << engine::Time::frame() << "\tsound\t" << (sound.starts ? "starts" : "stops") << '\t'
       << sound.clip << '\t' << sound.source << '\t' << sound.place << '\t' << orDash(sound.group)
       << '\n';
}

// The models of effects all stand below one object, those of the pool out of sight.
std::vector<Ref<SceneObject>> shownEffects() {
  auto effects = client::EffectMngr::InstanceIfAlive();
  Ref<engine::Transform> root = effects ? effects->GetRoot() : engine::none;
  if (!root) return {};
  std::vector<Ref<SceneObject>> models = root->object()->children();
  // Models in the pool are told by their exact position, so a model that returns to the pool
  // counts as gone although it still exists.
  std::erase_if(models, [](const Ref<SceneObject>& model) {
    return model->transform()->position() == client::GameDefine::InvalidatePosition;
  });
  return models;
}

}  // namespace

Record::Record(const std::string& path)
    : path_(path), file_(std::make_shared<std::ofstream>(path)) {
  *file_ << columns << std::flush;
  // The flush before this makes a file that can't be written show up here and not in the first
  // frame.
  if (!*file_) throw WrongCall("--record: can't write " + path);
  engine::Sounds::listen(
      [file = file_](const engine::SoundEvent& sound) { addSound(*file, sound); });
  engine::VideoPlayer::onAnyone().add([file = file_](const engine::VideoPlayer& player) {
    *file << engine::Time::frame() << "\tvideo\t" << (player.playing() ? "starts" : "stops") << '\t'
          << player.source() << '\n';
  });
}

void Record::addFrame() {
  if (!*file_) return;
  addEffects();
  addDrawing();
  // The stream stays failed afterwards, so later calls return at the top and the error is logged
  // once.
  if (!file_->flush()) engine::Log::error("The record ends here: can't write " + path_);
}

void Record::addDrawing() {
  for (const engine::DrawnPass& pass : engine::Rendering::passes()) {
    if (pass.steps.empty()) continue;
    *file_ << engine::Time::frame() << "\tpass\t" << orDash(pass.camera) << '\t'
           << (pass.name.empty() ? "begin" : pass.name) << '\t'
           << orDash(boost::join(pass.targets, ", ")) << '\t' << pass.draws << '\n';
  }
}

void Record::addEffects() {
  // Starts with all effects of the last frame and strikes out those still shown; the rest have
  // gone. With 5 and 7 before and 7 and 9 now, 9 comes, 5 goes and 7 gets no row.
  std::map<int, std::string> gone = std::exchange(effects_, {});
  for (const Ref<SceneObject>& model : shownEffects()) {
    // The name is kept because the model itself may no longer exist when its "goes" row is
    // written.
    effects_[model->id()] = model->name();
    if (gone.erase(model->id())) continue;
    *file_ << engine::Time::frame() << "\teffect\tcomes\t" << model->name() << '\t'
           << model->transform()->position() << '\n';
  }
  for (const auto& [id, name] : gone) {
    *file_ << engine::Time::frame() << "\teffect\tgoes\t" << name << "\t-\n";
  }
}

}  // namespace host
