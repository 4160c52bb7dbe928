/*
 * Plays a video by counting its frames, without decoding any. prepare() gets the format, at once
 * from a clip or on a worker from a file, and both ways end in finishPreparing(), which sets
 * prepared_ or reports a problem. plays_ holds the wish to play and may be set earlier; the video
 * runs only when both are true, and then animate() moves position_ on. Listeners of onAnyone()
 * hear of a change only while the video is prepared.
 */
#include "engine/media/video.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <fstream>
#include <string_view>

#include "engine/base/file.h"
#include "engine/base/record.h"
#include "engine/frame/loop.h"
#include "engine/frame/time.h"
#include "engine/scene/scene_object.h"
#include "engine/web/http.h"

namespace engine {
namespace {

void checkIsVideo(const std::string& path) {
  std::ifstream file(path, std::ios::binary);
  std::array<char, 8> begin{};
  if (!file) throw Error("there is no such file");
  file.read(begin.data(), begin.size());
  // Bytes 4 to 7 of an MP4 file hold "ftyp", after a size. A shorter file leaves zeros at the end
  // of the array and fails here, too.
  if (!std::string_view(begin.data(), begin.size()).ends_with("ftyp")) throw Error("no MP4 video");
}

VideoFormat formatBeside(const std::string& path) {
  std::optional<Bytes> text = readFile(path + ".json");
  return text ? fromJson<VideoFormat>(toText(*text)).value_or(VideoFormat()) : VideoFormat();
}

}  // namespace

REGISTER_TYPE(VideoClip);
REGISTER_TYPE(VideoPlayer);

CallbackList<void(const VideoPlayer&)>& VideoPlayer::onAnyone() {
  static auto& listeners = Loop::untilEnd<CallbackList<void(const VideoPlayer&)>>();
  return listeners;
}

void VideoPlayer::setClip(const Ref<VideoClip>& clip) {
  if (clip == clip_ && file_.empty()) return;
  stop();
  clip_ = clip;
  file_.clear();
}

void VideoPlayer::setFile(const std::string& file) {
  if (!clip_ && file == file_) return;
  stop();
  clip_ = none;
  file_ = file;
}

std::string VideoPlayer::source() const { return clip_ ? clip_->name() : file_; }

void VideoPlayer::prepare() {
  if (prepared_ || opening_) return;
  if (clip_) {
    opening_ = New<Operation<Opened>>();
    opening_->finish(Opened{"", clip_->format});
  } else {
    opening_ = inBackground([file = file_] { return open(file); },
                            [](const Opened& opened) { return opened; });
  }
  // opening_ is emptied first, so a listener that calls prepare() again after a failure isn't
  // turned away.
  opening_->completed({this, [this] { finishPreparing(std::exchange(opening_, none)->result()); }});
}

// Opens a video on a worker.
VideoPlayer::Opened VideoPlayer::open(const std::string& file) {
  Opened opened;
  try {
    if (isWebAddress(file)) {
      askServer(file);
    } else {
      checkIsVideo(file);
      opened.format = formatBeside(file);
    }
  } catch (const std::exception& failure) {
    opened.problem = "Can't play \"" + file + "\": " + failure.what();
  }
  return opened;
}

void VideoPlayer::finishPreparing(const Opened& opened) {
  const VideoFormat& format = opened.format;
  std::string problem = opened.problem;
  // The negated test also refuses a length or rate that is NaN.
  if (problem.empty() && !(format.length > 0 && format.frameRate > 0)) {
    problem = "Can't play \"" + source() + "\": it has no frames";
  }
  if (!problem.empty()) {
    plays_ = false;
    return onError(problem);
  }
  format_ = format;
  prepared_ = true;
  position_ = 0;
  isFresh_ = true;
  // setPlays() was silent while the video wasn't prepared, so its start is told now.
  if (plays_) onAnyone()(*this);
  onPrepared();
}

void VideoPlayer::play() {
  if (!enabled() || !object() || !object()->activeInHierarchy()) return;
  if (prepared_ && !plays_ && position_ >= frameCount()) position_ = 0;
  isFresh_ = !plays_;
  setPlays(true);
  prepare();
}

void VideoPlayer::pause() { setPlays(false); }

void VideoPlayer::stop() {
  // This has to come before prepared_ is cleared, or nobody would hear that the video stopped.
  setPlays(false);
  if (auto opening = std::exchange(opening_, none)) opening->cancel();
  prepared_ = false;
  position_ = 0;
}

void VideoPlayer::setPlays(bool plays) {
  if (std::exchange(plays_, plays) != plays && prepared_) onAnyone()(*this);
}

int VideoPlayer::frame() const {
  // With 2 seconds at 30 frames the last frame is 59, also when position_ has run to 60.4 at the
  // end.
  return std::min(toInt(std::floor(position_)), std::max(frameCount() - 1, 0));
}

int VideoPlayer::frameCount() const {
  return prepared_ ? std::max(toInt(std::round(format_.length * format_.frameRate)), 1) : 0;
}

float VideoPlayer::volume(int track) const {
  auto found = volumes_.find(track);
  return found == volumes_.end() ? 1 : found->second;
}

// A video that is only being prepared stays when the player is switched off: it may still be
// shown in time.
void VideoPlayer::onDisable() {
  if (!opening_ || plays_) stop();
}

void VideoPlayer::animate() {
  if (std::exchange(isNew_, false) && playsAutomatically) play();
  // A fresh frame stays for one pass before time counts.
  if (!playing() || std::exchange(isFresh_, false)) return;
  position_ += static_cast<double>(Time::unscaledDelta()) * format_.frameRate;
  int count = frameCount();
  if (position_ < count) return;
  if (loop) {
    // Keeps what went beyond the end: of 60 frames, 60.5 becomes 0.5.
    position_ = std::fmod(position_, count);
  } else {
    setPlays(false);
  }
  onEnd();
}

}  // namespace engine
