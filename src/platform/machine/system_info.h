/*
 * Holds the facts about the machine that other code can query, each with a default that applies
 * until something assigns another value. DescribeMachine fills in the names, the processor type
 * and the id. The two format queries look into sets of missing formats instead of asking a device.
 */
#pragma once

#include <set>
#include <string>

#include "platform/core/fields.h"
#include "platform/core/per_run.h"

namespace platform {

// The numbers are explicit and have gaps: an integer such as 3 has no name here, and the order of
// the names is not a count.
enum class GraphicsDeviceType { Direct3D9 = 1, Direct3D11 = 2, None = 4, OpenGLES2 = 8, OpenGL = 17, Vulkan = 21 };
NAMES(GraphicsDeviceType, Direct3D9, Direct3D11, None, OpenGLES2, OpenGL, Vulkan)

enum class DeviceType { Unknown, Handheld, Console, Desktop };
NAMES(DeviceType, Unknown, Handheld, Console, Desktop)

/// Describes the machine. Some values are always those of a good machine, because weak values permanently disable
/// features.
struct SystemInfo {
  // The type needs its namespace, because inside the struct the member of the same name hides it.
  // DeviceType below has the same problem.
  static inline PerRun<platform::GraphicsDeviceType> GraphicsDeviceType = platform::GraphicsDeviceType::OpenGL;
  static inline PerRun<std::string> GraphicsDeviceName{"Headless"};
  static inline PerRun<std::string> GraphicsDeviceVendor{"Headless"};
  static inline PerRun<std::string> GraphicsDeviceVersion{"OpenGL 4.5"};
  static inline PerRun<int> GraphicsDeviceID = 1;
  static inline PerRun<int> GraphicsDeviceVendorID = 1;
  static inline PerRun<int> GraphicsMemorySize = 4096;  // MB
  static inline PerRun<int> GraphicsShaderLevel = 50;
  static inline PerRun<int> SystemMemorySize = 16384;  // MB
  static inline PerRun<int> ProcessorCount = 8;
  static inline PerRun<std::string> ProcessorType{"x86-64"};
  static inline PerRun<int> ProcessorFrequency = 3000;  // MHz
  static inline PerRun<std::string> DeviceModel{"Computer"};
  static inline PerRun<std::string> DeviceName{"localhost"};
  // Remains in use if DescribeMachine cannot get an id of this machine.
  static inline PerRun<std::string> DeviceUniqueIdentifier{"00000000000000000000000000000001"};
  static inline PerRun<std::string> OperatingSystem{"Linux"};
  static inline PerRun<platform::DeviceType> DeviceType = platform::DeviceType::Desktop;
  static inline PerRun<bool> SupportsLocationService = false;
  static inline PerRun<bool> SupportsComputeShaders = true;
  static inline PerRun<bool> SupportsMotionVectors = true;
  static inline PerRun<bool> Supports3DTextures = true;
  static inline PerRun<bool> SupportsImageEffects = true;
  static inline PerRun<bool> SupportsRenderTextures = true;
  static inline PerRun<int> SupportedRenderTargetCount = 8;
  // Both sets start empty, so all formats count as supported until one is added here.
  static inline PerRun<std::set<int>> MissingRenderTextureFormats, MissingTextureFormats;

  static bool SupportsRenderTextureFormat(int format);
  static bool SupportsTextureFormat(int format);
};

}  // namespace platform
