#pragma once
#include <cstdint>
#include <set>
#include <string>
#include <vector>

#include "engine/base/callback.h"
#include "engine/math/math.h"

namespace engine {

enum class Platform { Desktop, Android, Ios };
enum class Reachability { None, Mobile, LocalNetwork };
enum class Orientation { Portrait = 1, PortraitUpsideDown, LandscapeLeft, LandscapeRight };
enum class LoadingPriority { Low, BelowNormal, Normal, High = 4 };

// What the graphics processor can do. The fields have the names that reports about the device use.
struct GraphicsFeatures {
  bool supports32bitsIndexBuffer = true;
  bool supportsMipStreaming = true;
  bool hasMipMaxLevel = true;
  bool supportsInstancing = true;
  int minConstantBufferOffsetAlignment = 256;
  bool supportsSetConstantBuffer = true;
  std::string copyTextureSupport = "Basic";
  bool graphicsUVStartsAtTop = false;
  bool usesReversedZBuffer = false;
  bool supportsComputeShaders = true;
  bool supportsGeometryShaders = true;
  bool supportsMotionVectors = true;
  bool supportsTessellationShaders = true;
  bool supportsRayTracing = false;
  bool supportsAsyncGPUReadback = true;
  bool supportsGraphicsFence = true;
  bool supportsAsyncCompute = true;
  int maxComputeWorkGroupSize = 1024;
  int maxComputeWorkGroupSizeX = 1024;
  int maxComputeWorkGroupSizeY = 1024;
  int maxComputeWorkGroupSizeZ = 64;
  int maxComputeBufferInputsFragment = 8;
  int maxComputeBufferInputsDomain = 8;
  int maxComputeBufferInputsHull = 8;
};
BOOST_DESCRIBE_STRUCT(GraphicsFeatures, (),
                      (supports32bitsIndexBuffer, supportsMipStreaming, hasMipMaxLevel,
                       supportsInstancing, minConstantBufferOffsetAlignment,
                       supportsSetConstantBuffer, copyTextureSupport, graphicsUVStartsAtTop,
                       usesReversedZBuffer, supportsComputeShaders, supportsGeometryShaders,
                       supportsMotionVectors, supportsTessellationShaders, supportsRayTracing,
                       supportsAsyncGPUReadback, supportsGraphicsFence, supportsAsyncCompute,
                       maxComputeWorkGroupSize, maxComputeWorkGroupSizeX, maxComputeWorkGroupSizeY,
                       maxComputeWorkGroupSizeZ, maxComputeBufferInputsFragment,
                       maxComputeBufferInputsDomain, maxComputeBufferInputsHull))

// The machine and the application on it, as the client sees them: facts that it reads and settings
// that it makes. The host fills the one record in before anything starts; tests play any device
// with it. Every end of the engine brings the defaults back.
struct Device {
  // Folders of the device, without a slash at the end
  std::string persistentFolder = "data";
  // The folder with what came with the application; read only.
  std::string packageFolder = "content";
  std::string dataFolder = "content";

  // The application itself
  std::string version = "1.0.0";  // the version as major.minor.resource
  std::string packageId = "client";
  Platform platform = Platform::Desktop;
  bool debugBuild = false;
  bool runsAsGame = true;  // whether the client runs as a game, and not inside an editor
  Reachability reachability = Reachability::LocalNetwork;

  // The device's screen
  Vec2i screen{1920, 1080};
  float dpi = 96;
  Rect safeArea{0, 0, 1920, 1080};
  int refreshRate = 60;
  std::vector<Vec2i> resolutions{{1920, 1080}};  // sizes in pixels that the screen can show
  std::vector<Vec2i> displays{{1920, 1080}};
  float brightness = -1;       // the game's screen brightness, 0 to 1; -1 follows the system
  int systemBrightness = 128;  // the system's screen brightness, 0 to 255
  Orientation orientation = Orientation::LandscapeLeft;
  std::set<Orientation> rotations;  // the directions to which the screen may turn by itself
  int sleepTimeout = 0;  // seconds until the screen goes dark; -1 never, 0 as the system says

  // How often frames are drawn
  int targetFrameRate = -1;  // wanted frames per second; -1 as the platform likes
  int verticalSync = 0;
  bool runInBackground = false;
  LoadingPriority loadingPriority = LoadingPriority::BelowNormal;

  // The device's hardware and system
  std::string model = "Headless";
  std::string name = "Headless";  // the name that the owner gave the device
  std::string id = "headless";    // an id of this one device
  std::string system = "Headless";
  std::string language = "English";
  float battery = -1;  // the battery's charge, 0 to 1; -1 unknown
  bool vibration = false, gyroscope = false, accelerometer = false;
  int memory = 4096;  // memory of the device in MB
  int processors = 4;
  std::string processorName = "Headless";
  int processorFrequency = 0;  // the processor's clock in MHz; 0 unknown

  // The graphics processor
  std::string graphicsName = "Headless";
  std::string graphicsVendorName = "Headless";
  std::string graphicsVersion = "Headless 1.0";  // version of the drawing interface
  std::string graphicsType = "Headless";
  int graphicsId = 1;
  int graphicsVendor = 1;
  int graphicsMemory = 1024;  // memory for graphics in MB
  int shaderLevel = 45;
  int maxTextureSize = 16384;
  int renderTargets = 8;   // how many textures can be drawn to at once
  int samples = 4;         // samples for each pixel when edges are smoothed
  bool ownThread = false;  // whether drawing has a thread of its own
  bool textureArrays = true;
  bool shadows = true;
  GraphicsFeatures features;
  // Names of the formats that the graphics processor takes: for the values of a vertex, 1 to 4 of
  // them each, and for pixels.
  std::vector<std::string> vertexFormats{"Float32", "Float16", "UNorm8"};
  std::vector<std::string> pixelFormats{"RGBA32", "RGBAHalf", "RGBAFloat"};

  // How the game wants things drawn
  struct Quality {
    bool reflectionProbes = true;
    bool billboardsFaceCamera = true;
    int uploadBuffer = 16;  // memory for textures on their way to the graphics processor, in MB
    bool uploadBufferStays = true;
    int uploadTime = 2;             // time for uploading textures, in milliseconds a frame
    bool anisotropicFilter = true;  // whether textures that ask for the anisotropic filter get it
    int textureLimit = 0;           // how many of its largest sizes each texture leaves out
    // With streaming, textures are loaded only in the sizes that cameras need.
    struct TextureStreaming {
      bool on = false;
      bool allCameras = true;
      bool dropsUnused = false;
      int mostLeftOut = 2;  // how many of a texture's sizes streaming may leave out
      int memory = 512;     // memory for all streamed textures, in MB
    } textureStreaming{};
  } quality;

  std::string type() const { return platform == Platform::Desktop ? "Desktop" : "Handheld"; }

  // Listeners for when the system runs short of memory. Loop::lowMemory calls them on
  // the main thread.
  CallbackList<void()> onLowMemory;
  // Web addresses that the client had the system open, for whoever can show them.
  std::vector<std::string> openedAddresses;
};

Device& device();

// Converts a projection to the form that the graphics processor takes, by its features.
Mat4 deviceProjection(const Mat4& projection, bool intoTexture);

// The time in milliseconds until a host answers an echo request, or -1 when it doesn't within the
// limit, also in milliseconds. Blocks until then.
int64_t echo(const std::string& host, int limit);

}  // namespace engine
