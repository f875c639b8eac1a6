#pragma once

#include <limits>
#include <mutex>

#include "client/adapter/platforms/common_platform.h"
#include "core/collections/array.h"
#include "engine/platform/bridge.h"

namespace QuarnCore::Hollen3D_Android {

// The platform of Android, over the bridge to the application's Java classes.
class HollenPlatformAndroid final : public Hollen3D::Platform::CommonPlatform {
 public:
  // The system's font rasteriser. A failing Java call is logged and gives false; only the construction raises it.
  class AndroidSysFont {
   public:
    AndroidSysFont();

    void sysSetFont(const std::string& fontName, int32_t fontStyle, float fontSize);
    bool sysFontTexture2(const std::string& pText, int32_t fontColorRGBA, int32_t bgCount, int32_t bgColorRGBA,
                         int32_t expectSizeW, int32_t expectSizeH, int32_t glTextureID);
    // False, and no pixels, when Java gives none.
    bool sysFontGetPixels(const std::string& pText, int32_t fontColorRGBA, int32_t bgCount, int32_t bgColorRGBA,
                          int32_t pixelW, int32_t pixelH, Ref<Array<uint8_t>>& rgba);
    // The size is set only with true.
    bool sysFontTest(const std::string& pText, int32_t bgCount, int32_t expectSizeW, int32_t expectSizeH, int32_t& outW,
                     int32_t& outH);
    void Dispose() { SysFont = nullptr; }

    // In place, by the application's native library.
    static void Argb2Rgba(const Ref<Array<uint8_t>>& pixels, int32_t length);

   private:
    // Of the Java class; a NullReferenceError once it is disposed.
    Any Call(std::string method, Engine::Bridge::Arguments arguments) const;

    Ref<Engine::BridgeObject> SysFont;
  };

  AndroidSysFont mSysFont;

  // Each keeps Java's first answer, whatever the path. A failure is logged and reads as unlimited space.
  int64_t GetAvaliableSpace(const std::string& path) override;
  int64_t GetTotalSpace(const std::string& path) override;

  QUARN_DESCRIBED(HollenPlatformAndroid);

 private:
  static constexpr int64_t kUnknown = std::numeric_limits<int64_t>::max();

  int64_t AskOnce(int64_t& kept, const char* method, const std::string& path);

  std::mutex lock_;
  int64_t mTotalSpace = kUnknown;
  int64_t mAvaliableSpace = kUnknown;
};

}  // namespace QuarnCore::Hollen3D_Android
