/*
 * Reads figures of the running process from Linux's /proc/self/status and offers them as described
 * properties. Each getter has StatusFigure scan the file afresh for one label, so two figures can
 * come from different moments.
 */
#include "reflection/statistics/process_info.h"

#include <cstdlib>
#include <fstream>
#include <string>

namespace QuarnCore {

QUARN_DESCRIBE(ProcessInfo) {
  d.Class("QuarnCore.ProcessInfo", Base<Object>);
  d.Property("Id", &ProcessInfo::Id);
  d.Property("Threads", &ProcessInfo::Threads);
  d.Property("WorkingSet", &ProcessInfo::WorkingSet);
  d.Property("PeakWorkingSet", &ProcessInfo::PeakWorkingSet);
  d.Property("PrivateMemorySize", &ProcessInfo::PrivateMemorySize);
  d.Property("VirtualMemorySize", &ProcessInfo::VirtualMemorySize);
}

namespace {

// The number in a line such as "VmRSS:   5120 kB".
int64_t StatusFigure(const std::string& label) {
  std::ifstream status("/proc/self/status");
  for (std::string line; std::getline(status, line);) {
    // The label must open the line, which keeps "Pid:" from matching "PPid:". atoll skips the
    // blanks and stops at the unit, so "VmRSS:   5120 kB" gives 5120 * 1024 = 5242880, while a
    // line without "kB" is taken as it stands.
    if (line.starts_with(label)) return std::atoll(line.c_str() + label.size()) * (line.ends_with("kB") ? 1024 : 1);
  }
  throw IOError("The system does not tell " + label);
}

}  // namespace

int32_t ProcessInfo::Id() const {
  return static_cast<int32_t>(StatusFigure("Pid:"));
}

int32_t ProcessInfo::Threads() const {
  return static_cast<int32_t>(StatusFigure("Threads:"));
}

int64_t ProcessInfo::WorkingSet() const {
  return StatusFigure("VmRSS:");
}

int64_t ProcessInfo::PeakWorkingSet() const {
  return StatusFigure("VmHWM:");
}

int64_t ProcessInfo::PrivateMemorySize() const {
  return StatusFigure("RssAnon:");
}

int64_t ProcessInfo::VirtualMemorySize() const {
  return StatusFigure("VmSize:");
}

}  // namespace QuarnCore
