#pragma once
#include <cstdint>
#include <set>
#include <string>
#include <vector>

#include "engine/callback.h"
#include "engine/math.h"

namespace engine {

enum class Platform { Desktop, Android, Ios };
enum class Reachability { None, Mobile, LocalNetwork };
enum class Orientation { Portrait = 1, PortraitUpsideDown, LandscapeLeft, LandscapeRight };
enum class LoadingPriority { Low, BelowNormal, Normal, High = 4 };

// The machine and the application on it, as the client sees them: facts that it reads and settings
// that it makes. The host fills the one record in before anything starts; tests play any device
// with it. Every end of the engine brings the defaults back.
struct Device {
  // Folders, without a slash at the end
  std::string persistentFolder = "data";
  std::string packageFolder = "content";  // read only
  std::string dataFolder = "content";

  // Application
  std::string version = "1.0.0";  // major.minor.resource
  std::string packageId = "client";
  Platform platform = Platform::Desktop;
  bool debugBuild = false;
  bool runsAsGame = true;  // and not inside an editor
  Reachability reachability = Reachability::LocalNetwork;

  // Screen
  Vec2i screen{1920, 1080};
  float dpi = 96;
  Rect safeArea{0, 0, 1920, 1080};
  std::vector<Vec2i> displays{{1920, 1080}};
  float brightness = -1;       // 0 to 1; -1 follows the system
  int systemBrightness = 128;  // of 255
  Orientation orientation = Orientation::LandscapeLeft;
  std::set<Orientation> rotations;  // those to which the screen may turn by itself
  int sleepTimeout = 0;             // seconds; -1 never, 0 as the system says

  // Frames
  int targetFrameRate = -1;  // -1 as the platform likes
  int verticalSync = 0;
  bool runInBackground = false;
  LoadingPriority loadingPriority = LoadingPriority::BelowNormal;

  // Hardware
  int memory = 4096;          // MB
  int graphicsMemory = 1024;  // MB
  int processors = 4;
  std::string graphicsName = "Headless";
  int graphicsId = 1;
  int graphicsVendor = 1;
  int shaderLevel = 45;
  bool instancing = true;
  bool constantBuffers = true;

  // Drawing, as the game sets it
  struct Quality {
    bool reflectionProbes = true;
    bool billboardsFaceCamera = true;
    int uploadBuffer = 16;  // MB
    bool uploadBufferStays = true;
    int uploadTime = 2;  // milliseconds a frame
  } quality;

  // Called on the main thread when the system runs short of memory.
  CallbackList<void()> onLowMemory;
  // Addresses that the client had the system open, for whoever can show them.
  std::vector<std::string> openedAddresses;
};

Device& device();

// The time in milliseconds until a host answers an echo request, or -1 when it doesn't within the
// limit. Blocks.
int64_t echo(const std::string& host, int limit);

}  // namespace engine
