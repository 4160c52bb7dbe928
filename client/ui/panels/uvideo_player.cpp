/*
 * Drives the engine's video player. The property setters mark changes in `dirty_`, and `Load` and
 * `Play` apply them through `_Update` and `InitMediaPlayer` before they prepare or start the
 * video. The engine answers through `OnPrepare`, `OnEnd` and `OnError`, which connect the picture
 * or the camera, keep the state in step and pass the event to its listener through `Tell`.
 * Meanwhile `lateUpdate` picks the subtitle from the current frame. `isAwaited_` is set when
 * playing starts and cleared when it stops, so that hiding the component reports an end only if
 * one is still due.
 */
#include "client/ui/panels/uvideo_player.h"

#include <algorithm>
#include <filesystem>

#include "client/core/logger.h"
#include "client/core/text/pattern.h"
#include "engine/base/log.h"
#include "engine/base/record.h"
#include "engine/device/device.h"
#include "engine/frame/routine.h"
#include "engine/scene/scene.h"

namespace client::Vorn::UI {

using engine::Camera;
using engine::RenderTexture;
using engine::VideoPlayer;

UVideoPlayer::UVideoPlayer() {
  LUA_CONSTRUCTOR(UVideoPlayer);
  join(engine::Pass::LateUpdate);  // the subtitles come after the video's own step
}

void UVideoPlayer::wake() {
  LUA_METHOD(wake);
  // Without automatic playing, the player is set up by the first `Load` or `Play`, as `_Update`
  // finds none.
  if (_autoPlay) InitMediaPlayer();
}

// Stops the video, so that a hidden one doesn't play on, nor again.
void UVideoPlayer::onDisable() {
  LUA_METHOD(onDisable);
  // After `Stop` or a finished video nobody waits any more, so `End` isn't told a second time.
  if (!isAwaited_) return;
  Stop();
  Tell(VideoEventType::End);
}

void UVideoPlayer::onDestroy() {
  LUA_METHOD(onDestroy);
  // The picture is a temporary texture, which has to be given back by hand.
  engine::release(picture_);
}

// Playing videos

void UVideoPlayer::Load() {
  LUA_METHOD(Load);
  _Update();
  videoPlayer_->playsAutomatically = _autoPlay;
  // A fresh player reports through `OnPrepare` later. One that is already prepared wouldn't be
  // prepared again, so the routine below tells the event instead.
  if (!videoPlayer_->playing() && !videoPlayer_->prepared()) return videoPlayer_->prepare();
  engine::start(*this, [this]() -> engine::Routine {
    // Waits a frame, so that `Prepare` always comes later than this call, however fast the video
    // is.
    co_await engine::nextFrame();
    // Asked again after the wait, since the video may have been started or stopped in that frame;
    // then there is no event.
    if (IsPrepared()) Tell(VideoEventType::Prepare);
  });
}
void UVideoPlayer::Load(const std::string& path) {
  LUA_METHOD_N(2, Load, path);
  Path(path);
  // Set without `Change`, so that loading the same path again doesn't count as a changed setting
  // and throw away a prepared video. `Load` hands the value to the player itself.
  _autoPlay = false;
  Load();
}
void UVideoPlayer::Load(VideoPathType type, const std::string& path) {
  LUA_METHOD_N(3, Load, type, path);
  PathType(type);
  Load(path);
}
void UVideoPlayer::Load(const Ref<engine::VideoClip>& clip) {
  LUA_METHOD_N(4, Load, clip);
  PathType(VideoPathType::VideoClip);
  VideoClip(clip);
  _autoPlay = false;
  Load();
}

bool UVideoPlayer::IsPrepared() const {
  LUA_METHOD(IsPrepared);
  return videoPlayer_ && videoPlayer_->prepared() && !videoPlayer_->playing();
}

void UVideoPlayer::Play(bool loop) {
  LUA_METHOD(Play, loop);
  // A different value marks the settings as changed. Playing a running video again with `loop`
  // switched thus stops it and starts it anew, while the same value lets it run on.
  Loop(loop);
  _Play();
}
void UVideoPlayer::Play(VideoPathType type, const std::string& path, bool loop) {
  LUA_METHOD_N(2, Play, type, path, loop);
  PathType(type);
  Path(path);
  Play(loop);
}
void UVideoPlayer::Play(const Ref<engine::VideoClip>& clip, bool loop) {
  LUA_METHOD_N(3, Play, clip, loop);
  PathType(VideoPathType::VideoClip);
  VideoClip(clip);
  Play(loop);
}
void UVideoPlayer::_Play() {
  LUA_METHOD(_Play);
  _Update();
  // Must come after `_Update`, which may call `Stop` and so clear the flag.
  isAwaited_ = true;
  if (!videoPlayer_->playing()) videoPlayer_->play();
  // A player that is switched off doesn't even begin: the video is over.
  if (!videoPlayer_->running()) OnEnd();
}

void UVideoPlayer::Pause() {
  LUA_METHOD(Pause);
  if (videoPlayer_) videoPlayer_->pause();
}
void UVideoPlayer::Stop() {
  LUA_METHOD(Stop);
  // Stopping tells no event by itself; `onDisable` adds the `End` on its own.
  isAwaited_ = false;
  if (videoPlayer_) videoPlayer_->stop();
  ClearSubtitle();
}

void UVideoPlayer::ChangeAudioVolume(float delta) {
  LUA_METHOD(ChangeAudioVolume, delta);
  // The value is the new volume, not a difference: 1.5 becomes 1 and -0.2 becomes 0. It applies at
  // once, without `dirty_`, and is kept for a player that is made later.
  _audioVolume = std::clamp(delta, 0.0f, 1.0f);
  if (videoPlayer_) videoPlayer_->setVolume(0, _audioVolume);
}

// Listeners for events of the video

void UVideoPlayer::AddListener(VideoEventType type, const MediaEvent& callback) {
  LUA_METHOD(AddListener, type, callback);
  // Replaces the listener that the event had before.
  Events[type] = callback;
}
void UVideoPlayer::RemoveListener(VideoEventType type, const MediaEvent& callback) {
  LUA_METHOD(RemoveListener, type, callback);
  // An event has one listener, so the type alone finds it; the callback isn't compared.
  Events.erase(type);
}
void UVideoPlayer::Tell(VideoEventType type) {
  LUA_METHOD(Tell, type);
  auto found = Events.find(type);
  if (found == Events.end()) return;
  MediaEvent callback = found->second;  // a copy, since the callback may set another one
  engine::guarded("event of a video", callback);
}

// Settings of the video player

std::string UVideoPlayer::Path() const { LUA_GET(Path, _videoPath); }
void UVideoPlayer::Path(const std::string& path) {
  LUA_SET(Path, path);
  // An equal value leaves `dirty_` alone, so setting the same path again doesn't force a new
  // preparation.
  Change(_videoPath, path);
}
Ref<engine::VideoClip> UVideoPlayer::VideoClip() const { LUA_GET(VideoClip, _videoClip); }
void UVideoPlayer::VideoClip(const Ref<engine::VideoClip>& clip) {
  LUA_SET(VideoClip, clip);
  Change(_videoClip, clip);
}
UVideoPlayer::VideoPathType UVideoPlayer::PathType() const { LUA_GET(PathType, _videoPathType); }
void UVideoPlayer::PathType(VideoPathType type) {
  LUA_SET(PathType, type);
  Change(_videoPathType, type);
}
UVideoPlayer::VideoFullScreenMode UVideoPlayer::FullScreenMode() const {
  LUA_GET(FullScreenMode);
  return _fullScreenMode;
}
void UVideoPlayer::FullScreenMode(VideoFullScreenMode mode) {
  LUA_SET(FullScreenMode, mode);
  Change(_fullScreenMode, mode);
}
bool UVideoPlayer::Loop() const { LUA_GET(Loop, _loop); }
void UVideoPlayer::Loop(bool loop) {
  LUA_SET(Loop, loop);
  Change(_loop, loop);
}
bool UVideoPlayer::Subtitles() const {
  LUA_GET(Subtitles);
  // Until the current settings are applied, nobody has looked for subtitles yet, so the wish alone
  // counts. Afterwards a video without a configuration answers false.
  return _subtitles && (!videoPlayer_ || dirty_ || subtitleConfig_);
}
void UVideoPlayer::Subtitles(bool subtitles) {
  LUA_SET(Subtitles, subtitles);
  Change(_subtitles, subtitles);
  bool plays = videoPlayer_ && videoPlayer_->playing();
  // The running video shows or hides its text right away. The setting is marked as changed all the
  // same, so the next `Play` or `Load` sets the player up again.
  if (plays && _subtitleText) _subtitleText->setEnabled(subtitles);
}
Ref<client::SubtitlesI18NConfig> UVideoPlayer::SubtitlesI18NConfig() const {
  LUA_GET(SubtitlesI18NConfig);
  return _subtitlesI18NConfig;
}
void UVideoPlayer::SubtitlesI18NConfig(const Ref<client::SubtitlesI18NConfig>& config) {
  LUA_SET(SubtitlesI18NConfig, config);
  Change(_subtitlesI18NConfig, config);
}

// The engine's video player, which does the work

void UVideoPlayer::_Update() {
  LUA_METHOD(_Update);
  if (videoPlayer_ && !dirty_) return;
  Stop();  // a stopped player is prepared anew for the changed settings
  dirty_ = false;
  InitMediaPlayer();
}

void UVideoPlayer::InitMediaPlayer() {
  LUA_METHOD(InitMediaPlayer);
  bool isFullScreen = _fullScreenMode != VideoFullScreenMode::No;
  // In full screen the camera draws the video, so no image is needed.
  if (!rawImage_ && !isFullScreen) {
    rawImage_ = object()->getOrAdd<engine::RawImage>();
    if (!rawImage_->texture())
      rawImage_->setEnabled(false);  // the image would be white until the video has a picture
  }
  // The handlers are added only along with the player. Adding them at each setup would tell every
  // event several times.
  if (!videoPlayer_) {
    videoPlayer_ = object()->getOrAdd<VideoPlayer>();
    videoPlayer_->onPrepared.add({this, &UVideoPlayer::OnPrepare});
    videoPlayer_->onEnd.add({this, &UVideoPlayer::OnEnd});
    videoPlayer_->onError.add({this, &UVideoPlayer::OnError});
  }
  InitSubtitle();

  Ref<VideoPlayer> player = videoPlayer_;
  // The player's enum of screens has the same order as this one.
  player->screen = static_cast<VideoPlayer::Screen>(_fullScreenMode);
  player->loop = _loop;
  player->playsAutomatically = _autoPlay;
  player->setVolume(0, _audioVolume);
  if (_videoPathType == VideoPathType::VideoClip) {
    player->setClip(_videoClip);
  } else {
    player->setFile(GetFilePath(_videoPath, _videoPathType));
  }
}

std::string UVideoPlayer::GetFilePath(const std::string& path, VideoPathType type) const {
  LUA_METHOD(GetFilePath, path, type);
  // An empty path would otherwise yield the folder itself.
  if (path.empty() || type == VideoPathType::VideoClip) return "";
  std::string whole = path;
  if (type != VideoPathType::AbsolutePathOrURL) {
    // With the folder `/data/app`, `intro.mp4` becomes `/data/app/intro.mp4`. If the path is
    // absolute itself, the operator drops the folder and keeps the path.
    whole = (std::filesystem::path(GetPath(type)) / path).string();
  }
  std::ranges::replace(whole, '\\', '/');
  return whole;
}

std::string UVideoPlayer::GetPath(VideoPathType type) const {
  LUA_METHOD(GetPath, type);
  const engine::Device& device = engine::device();
  switch (type) {
    case VideoPathType::RelativeToProjectFolder:
      // Resolves the step upwards by text alone: `/game/data/..` becomes `/game/`.
      return std::filesystem::absolute(device.dataFolder + "/..").lexically_normal().string();
    case VideoPathType::RelativeToStreamingAssetsFolder: return device.packageFolder;
    case VideoPathType::RelativeToDataFolder: return device.dataFolder;
    case VideoPathType::RelativeToPersistentDataFolder: return device.persistentFolder;
    // `GetFilePath` handles clips and absolute paths before it asks for a folder.
    default: return "";
  }
}

Ref<Camera> UVideoPlayer::GetCamera() {
  LUA_METHOD(GetCamera);
  // The camera that is found is stored in the public field, so later videos use it, too. The
  // result is null, after an error in the log, when the scene has none.
  if (!TargetCamera) TargetCamera = Camera::main();
  if (!TargetCamera) TargetCamera = engine::findComponent<Camera>();
  if (!TargetCamera)
    engine::Log::error(
        "UVideoPlayer 全屏播放视频时需要设置相机 (a video on the whole screen needs its "
        "TargetCamera)");
  return TargetCamera;
}

void UVideoPlayer::OnPrepare() {
  LUA_METHOD(OnPrepare);
  Ref<VideoPlayer> player = videoPlayer_;
  if (_fullScreenMode == VideoFullScreenMode::No) {
    // The last video's picture goes back first, since its reference is overwritten below and the
    // new video may have another size.
    engine::release(picture_);
    const engine::VideoFormat& format = player->format();
    // Half of each side: a video of 1920 x 1080 gets a picture of 960 x 540, a quarter of the
    // pixels.
    picture_ = RenderTexture::temporary({format.width / 2, format.height / 2}, 0,
                                        RenderTexture::Format::SmallFloat);
    player->texture = picture_;
    if (rawImage_) {
      rawImage_->setTexture(picture_);
      rawImage_->setEnabled(true);
    }
  } else {
    player->camera = GetCamera();
  }
  player->setFrame(0);
  // Told last, so that a listener which calls `Play` finds the texture or camera in place.
  Tell(VideoEventType::Prepare);
}

void UVideoPlayer::OnEnd() {
  LUA_METHOD(OnEnd);
  // Comes before the event, because a listener may start the next video. Done afterwards, it could
  // clear the state of that new video.
  EndPlay();
  Tell(VideoEventType::End);
}

void UVideoPlayer::OnError(const std::string& message) {
  LUA_METHOD(OnError, message);
  Logger::LogError("UVideoPlay Error: error message:" + message);
  EndPlay();
  Tell(VideoEventType::Error);
  // An error is told as an end as well, so that whoever listens only for `End` goes on.
  Tell(VideoEventType::End);
}

void UVideoPlayer::EndPlay() {
  LUA_METHOD(EndPlay);
  isAwaited_ = videoPlayer_ && videoPlayer_->playing();  // a looping video plays on
  if (!isAwaited_) ClearSubtitle();
}

// Subtitles of the video

void UVideoPlayer::InitSubtitle() {
  LUA_METHOD(InitSubtitle);
  // The index belongs to the old list, so it is reset before another configuration takes its
  // place.
  ClearSubtitle();
  subtitleConfig_ = _subtitlesI18NConfig ? _subtitlesI18NConfig->GetSubtitleByLocalDevice() : none;
  if (!subtitleConfig_) return;  // this video has no subtitles, but the next one may
  // The text is made also while subtitles are off, since they may be switched on amid the video.
  if (!_subtitleText) {
    Ref<engine::SceneObject> line = engine::createObject("SubtitleText", object());
    Ref<engine::Transform> place = line->transform();
    place->makeRect();
    // The anchors span the parent's bottom edge. The text is therefore as wide as its parent, 100
    // units high and moved up by 150.
    place->setAnchorMin({0, 0});
    place->setAnchorMax({1, 0});
    place->setAnchoredPosition({0, 150});
    place->setSizeDelta({0, 100});
    Ref<UText> text = line->add<UText>();
    text->setAlign(engine::Align::Center);
    text->SetFontSize(40);
    _subtitleText = text;
  }
  if (!_subtitleText) return;
  _subtitleText->setEnabled(_subtitles);
  _subtitleText->SetFontAsset(subtitleConfig_->fontAsset);
}

void UVideoPlayer::ClearSubtitle() {
  LUA_METHOD(ClearSubtitle);
  if (_subtitleText) _subtitleText->setText("");
  // One before the first subtitle, so that `lateUpdate` goes on with index 0.
  subtitleIndex_ = -1;
}

// Shows the subtitles one at a time, in the order of their list.
void UVideoPlayer::lateUpdate() {
  LUA_METHOD(lateUpdate);
  // While the video doesn't play, the shown text stays as it is.
  if (!subtitleConfig_ || !_subtitleText || !videoPlayer_ || !videoPlayer_->playing()) return;
  const std::vector<SubtitleConfig::Subtitle>& all = subtitleConfig_->subtitles;
  int frame = videoPlayer_->frame();
  // Frame 75 at 25 frames a second gives 3 seconds.
  float time = static_cast<float>(frame) / videoPlayer_->format().frameRate;
  // The exchange also stores the frame for the next update. A drop, such as from 500 to 3, means a
  // new start, and the search below begins again at the first subtitle.
  if (frame < std::exchange(lastFrame_, frame)) {  // the video has begun anew
    ClearSubtitle();
  } else if (subtitleIndex_ >= 0) {
    const SubtitleConfig::Subtitle& shown = all.at(subtitleIndex_);
    // A subtitle without a duration stays until the next one.
    const bool hasEnd = shown.duration > 0;
    // A subtitle at 10 seconds that lasts 2 holds until 12, even if the next one is due at 11.
    // Past 12 it is cleared, and the next one may follow in the same update.
    if (hasEnd && time <= shown.appearTime + shown.duration) return;
    if (hasEnd) _subtitleText->setText("");
  }
  size_t next = subtitleIndex_ + 1;
  // Only the next entry is looked at, so the list has to be sorted by time. Each update moves on
  // by one subtitle at most, also after a jump forward.
  if (next >= all.size() || time <= all[next].appearTime) return;
  subtitleIndex_ = static_cast<int>(next);
  _subtitleText->setText(Pattern::Unescape(all[next].text));
}

REGISTER_TYPE(UVideoPlayer);

}  // namespace client::Vorn::UI
