/*
 * Answers questions about the machine from Linux itself: uname, sysconf, the lists under /proc,
 * the network interfaces and the volumes. Most figures are read afresh on each call, through small
 * helpers that turn a missing answer into an empty text or 0. The settings and the device's id are
 * kept per engine instead, and the id needs the application's settings to be in place first.
 */
#include "engine/platform/device.h"

#include <arpa/inet.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <netdb.h>
#include <netpacket/packet.h>
#include <sys/random.h>
#include <sys/statvfs.h>
#include <sys/utsname.h>
#include <unistd.h>

#include <cerrno>
#include <cstdio>
#include <cstring>
#include <fstream>

#include "core/function_ref.h"
#include "core/numbers/numbers.h"
#include "core/text/encoding.h"
#include "core/text/md5.h"
#include "core/text/text_utils.h"
#include "engine/frame/per_engine.h"
#include "engine/not_available.h"
#include "engine/platform/application.h"
#include "io/files/cfiles.h"

namespace QuarnCore::Engine {
namespace {

struct KeptDeviceId {
  static constexpr size_t kBytes = 16;

  // The id is read from the preferences folder or made once. Without a folder it is not written,
  // so the next engine gets another.
  KeptDeviceId() {
    const std::string& folder = Application::Settings().PreferencesFolder;
    const std::string path = folder + "/device_id";
    if (!folder.empty() && IO::CFiles::FileExists(path)) text = CUtils::ReadAllText(path);
    // 16 bytes make 32 hex digits. A missing file or a text of another length leads to a new id,
    // which replaces the old file.
    if (text.size() == 2 * kBytes) return;
    uint8_t bytes[kBytes];
    if (getentropy(bytes, sizeof bytes) != 0) FailNotAvailable("A random id");
    text = CMD5::ToHexString(bytes);
    if (!folder.empty()) IO::CFiles::WriteAllText(path, text);
  }

  std::string text;
};

// Of the first line "name : value" in one of the system's lists.
std::string SystemValue(const char* file, std::string_view name) {
  std::ifstream lines(file);
  for (std::string line; std::getline(lines, line);) {
    const size_t colon = line.find(':');
    // The whole name has to match, without the blanks around it. "VmRSS:   5120 kB" gives "5120
    // kB" for "VmRSS".
    if (colon != std::string::npos && CUtils::Trim(std::string_view(line).substr(0, colon)) == name) {
      return std::string(CUtils::Trim(std::string_view(line).substr(colon + 1)));
    }
  }
  return {};
}

int64_t SystemNumber(const char* file, std::string_view name) {
  // Reads the leading digits and stops at a unit or a decimal point: "5120 kB" gives 5120,
  // "2400.12" gives 2400, and an empty text gives 0.
  return std::strtoll(SystemValue(file, name).c_str(), nullptr, 10);
}

utsname SystemNames() {
  // Zeroed first, so the names are empty texts if the call fails.
  utsname names{};
  uname(&names);
  return names;
}

// The texts that are not empty.
std::vector<std::string> OfInterfaces(FunctionRef<std::string(const sockaddr&)> describe) {
  ifaddrs* first = nullptr;
  if (getifaddrs(&first) != 0) return {};
  // Frees the list on every way out, also when `describe` throws.
  const std::unique_ptr<ifaddrs, void (*)(ifaddrs*)> list(first, freeifaddrs);
  std::vector<std::string> texts;
  for (const ifaddrs* it = first; it; it = it->ifa_next) {
    // Of the two flags just IFF_UP may be set. Entries without an address are skipped before
    // `describe` gets a reference to it.
    if (!it->ifa_addr || (it->ifa_flags & (IFF_UP | IFF_LOOPBACK)) != IFF_UP) continue;
    if (std::string text = describe(*it->ifa_addr); !text.empty()) texts.push_back(std::move(text));
  }
  return texts;
}

// Climbs to the nearest folder that exists. If only "/data" does, "/data/a/b" is tried first, then
// "/data/a", then "/data".
struct statvfs VolumeOf(const std::string& path) {
  struct statvfs volume {};
  for (std::string at = IO::CFiles::FullPath(path); statvfs(at.c_str(), &volume) != 0;) {
    // Only a missing path is worth climbing from; another error, or a failure at the root, is
    // raised.
    if (errno != ENOENT || at == "/") throw IOError("No volume for " + path + " : " + std::strerror(errno));
    // Cuts off the last name but keeps at least one character, so "/data" becomes "/" and not an
    // empty text.
    at.resize(std::max<size_t>(at.rfind('/'), 1));
  }
  return volume;
}

}  // namespace

DeviceSettings& Device::Settings() {
  return PerEngine<DeviceSettings>();
}

const std::string& Device::UniqueId() {
  return PerEngine<KeptDeviceId>().text;
}

std::string Device::Name() {
  return SystemNames().nodename;
}

std::string Device::Model() {
  return SystemNames().machine;
}

std::string Device::OperatingSystem() {
  const utsname names = SystemNames();
  return std::string(names.sysname) + " " + names.release;
}

std::string Device::Processor() {
  return SystemValue("/proc/cpuinfo", "model name");
}

int32_t Device::ProcessorCount() {
  // The system answers -1 when it cannot tell, which becomes 0.
  return ClampToInt(std::max(sysconf(_SC_NPROCESSORS_ONLN), 0L));
}

int32_t Device::ProcessorMegahertz() {
  return ClampToInt(SystemNumber("/proc/cpuinfo", "cpu MHz"));
}

int32_t Device::MemoryMegabytes() {
  // The list counts in units of 1024 bytes, so 16384000 is 16000 megabytes.
  return ClampToInt(SystemNumber("/proc/meminfo", "MemTotal") / 1024);
}

int64_t Device::UsedBytes() {
  return SystemNumber("/proc/self/status", "VmRSS") * 1024;
}

int64_t Device::ReservedBytes() {
  return SystemNumber("/proc/self/status", "VmSize") * 1024;
}

std::vector<std::string> Device::NetworkAddresses() {
  return OfInterfaces([](const sockaddr& address) -> std::string {
    if (address.sa_family != AF_INET && address.sa_family != AF_INET6) return {};
    // The length has to be that of the address's own family.
    const socklen_t size = address.sa_family == AF_INET ? sizeof(sockaddr_in) : sizeof(sockaddr_in6);
    char text[NI_MAXHOST];
    // The numeric form needs no name lookup, so this does not wait for the network. A failure
    // gives an empty text, which OfInterfaces leaves out.
    return getnameinfo(&address, size, text, sizeof text, nullptr, 0, NI_NUMERICHOST) == 0 ? text : "";
  });
}

std::vector<std::string> Device::HardwareAddresses() {
  return OfInterfaces([](const sockaddr& address) -> std::string {
    // Link-layer entries carry the hardware address; the IP entries of the same interface are
    // passed over.
    if (address.sa_family != AF_PACKET) return {};
    const auto& link = reinterpret_cast<const sockaddr_ll&>(address);
    if (link.sll_halen != 6) return {};
    const unsigned char* b = link.sll_addr;
    // Six pairs of digits, five colons and the closing zero.
    char text[18];
    std::snprintf(text, sizeof text, "%02X:%02X:%02X:%02X:%02X:%02X", b[0], b[1], b[2], b[3], b[4], b[5]);
    return text;
  });
}

int64_t Device::FreeBytes(const std::string& path) {
  const struct statvfs volume = VolumeOf(path);
  // Counts the blocks open to ordinary users, without those reserved for root, in units of
  // f_frsize.
  return static_cast<int64_t>(volume.f_bavail * volume.f_frsize);
}

int64_t Device::TotalBytes(const std::string& path) {
  const struct statvfs volume = VolumeOf(path);
  return static_cast<int64_t>(volume.f_blocks * volume.f_frsize);
}

void Device::Graphics(const std::string& property) {
  FailNotAvailable("Graphics (" + property + ")");
}

void Device::Sensor(const std::string& name) {
  FailNotAvailable("The sensor " + name);
}

}  // namespace QuarnCore::Engine
