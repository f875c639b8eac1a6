#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace QuarnCore::Engine {

enum class PlatformKind : int32_t {
  Linux,
  Android,
  IPhone,
  WindowsPlayer,
  WindowsEditor,
  MacPlayer,
  MacEditor,
  WebPlayer,
};

enum class Reachability : int32_t { None = 0, MobileData = 1, LocalNetwork = 2 };

// What the device is said to be. These are only kept; set them before other threads read them.
struct DeviceSettings {
  PlatformKind Platform = PlatformKind::Linux;
  std::string Language = "English";  // or "ChineseSimplified", and the like
  Reachability Network = Reachability::LocalNetwork;
  std::string Clipboard;
};

// The machine, as Linux describes it. A figure that Linux doesn't tell is 0, a text empty.
struct Device {
  static DeviceSettings& Settings();

  // Random, and kept with the preferences.
  static const std::string& UniqueId();
  static std::string Name();
  static std::string Model();
  static std::string OperatingSystem();
  static std::string Processor();
  static int32_t ProcessorCount();
  static int32_t ProcessorMegahertz();
  static int32_t MemoryMegabytes();
  // What this process has in memory, and what it has reserved.
  static int64_t UsedBytes();
  static int64_t ReservedBytes();

  // Of the interfaces that are up, loopback left out; hardware addresses as "0A:1B:2C:3D:4E:5F".
  static std::vector<std::string> NetworkAddresses();
  static std::vector<std::string> HardwareAddresses();

  // Of the volume that holds the path, or would hold it. Any thread; an IOError when the system cannot tell.
  static int64_t FreeBytes(const std::string& path);
  static int64_t TotalBytes(const std::string& path);

  // There is no graphics device and no sensor: a NotAvailableError.
  [[noreturn]] static void Graphics(const std::string& property);
  [[noreturn]] static void Sensor(const std::string& name);
};

}  // namespace QuarnCore::Engine
