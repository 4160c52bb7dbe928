#pragma once
#include <map>
#include <string>

#include "client/scene/actor.h"
#include "engine/media/audio_source.h"
#include "engine/scene/transform.h"

namespace client {

// One place of the world from which sounds come. It clones its sources from a template: one
// for all one-shots of a mixer, and one for each group whose clips it plays. The clips stay
// counted. From its DeadLine on, 10 seconds after the latest play, its owner may destroy it when it
// has fallen silent.
class AudioSourceActor : public Actor {
 public:
  AudioSourceActor();

  // Makes the first source. Without the path of a mixer it only keeps the template.
  Ref<engine::AudioSource> Create(const Ref<engine::AudioSource>& srcSource,
                                  const std::string& name, const std::string& audioMixerPath);
  void CheckSpwanAudioSrc(const std::string& audioMixerPath);
  Ref<engine::AudioSource> InnerSpwanAudioSrc(const std::string& key);

  void PlayOneShot(const std::string& audioClipPath, float delay, const std::string& audioMixerPath,
                   const std::string& mixerGroup);
  void Play(const std::string& audioClipPath, float delay, const std::string& audioMixerPath,
            const std::string& groupName);
  // Play a clip in the mixer group that is named after it.
  void PlayOneShot(const std::string& audioClipName, const std::string& audioClipPath, float delay,
                   const std::string& audioMixerPath);
  void Play(const std::string& audioClipName, const std::string& audioClipPath, float delay,
            const std::string& audioMixerPath);

  bool IsTimeOut(float time) const;
  void SetRoot(const Ref<engine::Transform>& parent, engine::Vec3 localPosition);
  void SetWorldPosition(engine::Vec3 worldPosition);
  void Destroy() override;

  bool IsLoop = false;
  BOOST_DESCRIBE_CLASS(AudioSourceActor, (Actor), (IsLoop), (), ())

 private:
  void PlayOn(const Ref<engine::AudioSource>& source, const std::string& clipPath, float delay,
              const std::string& mixerPath, const std::string& group, bool isOneShot);

  // Sources by the path of a mixer or the name of a group.
  std::map<std::string, Weak<engine::AudioSource>> audioSrcDic_;
  Weak<engine::AudioSource> srcAudioSource_;
  Weak<engine::Transform> parent_;
  std::string name_;
  engine::Vec3 localPosition_;  // the local position of every source
};

}  // namespace client
