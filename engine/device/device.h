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

// What the graphics processor can do. Device reports list the fields under these names.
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
  int refreshRate = 60;
  std::vector<Vec2i> resolutions{{1920, 1080}};  // those that the screen can show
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

  // Hardware and its system
  std::string model = "Headless";
  std::string name = "Headless";  // given by the owner
  std::string id = "headless";    // of this one device
  std::string system = "Headless";
  std::string language = "English";
  float battery = -1;  // charge, 0 to 1; -1 unknown
  bool vibration = false, gyroscope = false, accelerometer = false;
  int memory = 4096;  // MB
  int processors = 4;
  std::string processorName = "Headless";
  int processorFrequency = 0;  // MHz; 0 unknown

  // Graphics processor
  std::string graphicsName = "Headless";
  std::string graphicsVendorName = "Headless";
  std::string graphicsVersion = "Headless 1.0";  // of the drawing interface
  std::string graphicsType = "Headless";
  int graphicsId = 1;
  int graphicsVendor = 1;
  int graphicsMemory = 1024;  // MB
  int shaderLevel = 45;
  int maxTextureSize = 16384;
  int renderTargets = 8;   // at once
  int samples = 4;         // for each pixel
  bool ownThread = false;  // to draw on
  bool textureArrays = true;
  bool shadows = true;
  GraphicsFeatures features;
  // Formats by name: of a vertex's values, of which it takes 1 to 4, and of pixels
  std::vector<std::string> vertexFormats{"Float32", "Float16", "UNorm8"};
  std::vector<std::string> pixelFormats{"RGBA32", "RGBAHalf", "RGBAFloat"};

  // Drawing, as the game sets it
  struct Quality {
    bool reflectionProbes = true;
    bool billboardsFaceCamera = true;
    int uploadBuffer = 16;  // MB
    bool uploadBufferStays = true;
    int uploadTime = 2;             // milliseconds a frame
    bool anisotropicFilter = true;  // for the textures that ask for it
    int textureLimit = 0;           // so many of the largest sizes of each texture are left out
    // Textures are there only in the sizes that cameras need.
    struct TextureStreaming {
      bool on = false;
      bool allCameras = true;
      bool dropsUnused = false;
      int mostLeftOut = 2;  // of the sizes
      int memory = 512;     // MB
    } textureStreaming{};
  } quality;

  std::string type() const { return platform == Platform::Desktop ? "Desktop" : "Handheld"; }

  // Called through Loop::lowMemory, on the main thread.
  CallbackList<void()> onLowMemory;
  // Addresses that the client had the system open, for whoever can show them.
  std::vector<std::string> openedAddresses;
};

Device& device();

// A projection in the form in which the graphics processor takes it, by its features.
Mat4 deviceProjection(const Mat4& projection, bool intoTexture);

// The time in milliseconds until a host answers an echo request, or -1 when it doesn't within the
// limit. Blocks.
int64_t echo(const std::string& host, int limit);

}  // namespace engine
