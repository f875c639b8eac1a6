#pragma once

#include <string>

#include "core/collections/array.h"
#include "core/values.h"

namespace QuarnCore::Hollen3D_Android {

// The files inside the application's package, by paths relative to its asset folder. Any thread may read them; a
// failure of the Java side reaches the caller.
struct WWWHelper {
  static bool isFileExists(const std::string& path);
  // None when the package has no such file.
  static Ref<Array<uint8_t>> getJavaData(const std::string& path);

 private:
  // The name of the Java class, which is told the activity at its first use: once, even when that fails.
  static const char* helper();
};

}  // namespace QuarnCore::Hollen3D_Android
