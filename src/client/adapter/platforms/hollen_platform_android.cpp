/*
 * Asks Java for disk space and for text drawn with the system's fonts. Space questions go through
 * AskOnce, which stores the answer in the member it is given. Font calls go through Call to static
 * methods of the Java class, and Guarded around them keeps a failure from reaching the caller, so
 * each result starts out as the failed one.
 */
#include "client/adapter/platforms/hollen_platform_android.h"

#include "engine/log/debugger.h"
#include "engine/log/engine_log.h"
#include "reflection/type.h"

namespace QuarnCore::Hollen3D_Android {

using Engine::Bridge;
using Engine::Guarded;
using SysFontBridge = HollenPlatformAndroid::AndroidSysFont;

QUARN_DESCRIBE(HollenPlatformAndroid) {
  d.Class("QuarnCore.Hollen3D_Android.HollenPlatformAndroid", Base<IHollenPlatform>);
}

int64_t HollenPlatformAndroid::GetAvaliableSpace(const std::string& path) {
  return AskOnce(mAvaliableSpace, "getDirFreeMemory", path);
}

int64_t HollenPlatformAndroid::GetTotalSpace(const std::string& path) {
  return AskOnce(mTotalSpace, "getDirTotalMemory", path);
}

int64_t HollenPlatformAndroid::AskOnce(int64_t& kept, const char* method, const std::string& path) {
  // Held during the Java call as well, so a second thread waits for the answer and does not ask
  // again. The one lock covers both stored values.
  const std::lock_guard guard(lock_);
  if (kept != kUnknown) return kept;
  try {
    const Ref<Engine::BridgeObject> utilities = Bridge::Construct("com.corvata.SystemUtils");
    // Assigned only once the call and the conversion have succeeded. After a failure `kept` is
    // still kUnknown, so the next call asks Java again.
    kept = Bridge::CallStatic(utilities->Class, method, {path}).As<int64_t>();
  } catch (const std::exception& error) {
    Hollen3D::Debugger::LogException(error);
  }
  return kept;
}

// Runs while the platform is being constructed, because mSysFont is its member. An exception here
// therefore ends the platform's construction too.
SysFontBridge::AndroidSysFont() : SysFont(Bridge::Construct("com.corvata.SysFont")) {}

Any SysFontBridge::Call(std::string method, Bridge::Arguments arguments) const {
  return Bridge::CallStatic(SysFont->Class, std::move(method), std::move(arguments));
}

void SysFontBridge::sysSetFont(const std::string& fontName, int32_t fontStyle, float fontSize) {
  Guarded([&] { Call("sysSetFont", {fontName, fontStyle, fontSize}); });
}

bool SysFontBridge::sysFontTexture2(const std::string& pText, int32_t fontColorRGBA, int32_t bgCount,
                                    int32_t bgColorRGBA, int32_t expectSizeW, int32_t expectSizeH,
                                    int32_t glTextureID) {
  bool drawn = false;
  Guarded([&] {
    drawn = Call("sysFontTexture2", {pText, fontColorRGBA, bgCount, bgColorRGBA, expectSizeW, expectSizeH, glTextureID})
                .As<bool>();
  });
  return drawn;
}

bool SysFontBridge::sysFontGetPixels(const std::string& pText, int32_t fontColorRGBA, int32_t bgCount,
                                     int32_t bgColorRGBA, int32_t pixelW, int32_t pixelH, Ref<Array<uint8_t>>& rgba) {
  // Cleared first, so that a failed call cannot leave the caller's old array looking like a
  // result.
  rgba = nullptr;
  Guarded([&] {
    rgba = Call("sysFontGetPixels", {pText, fontColorRGBA, bgCount, bgColorRGBA, pixelW, pixelH})
               .As<Ref<Array<uint8_t>>>();
  });
  return rgba != nullptr;
}

bool SysFontBridge::sysFontTest(const std::string& pText, int32_t bgCount, int32_t expectSizeW, int32_t expectSizeH,
                                int32_t& outW, int32_t& outH) {
  bool measured = false;
  Guarded([&] {
    if (!Call("sysFontTest", {pText, bgCount, expectSizeW, expectSizeH}).As<bool>()) return;
    // The width waits in a local until the height has been read too. If the second read fails,
    // neither output has changed.
    const auto width = Bridge::ReadStatic(SysFont->Class, "sysFontTestW").As<int32_t>();
    outH = Bridge::ReadStatic(SysFont->Class, "sysFontTestH").As<int32_t>();
    outW = width;
    measured = true;
  });
  return measured;
}

// Uses no instance and a different Java class, so it does not depend on SysFont and also works
// after Dispose.
void SysFontBridge::Argb2Rgba(const Ref<Array<uint8_t>>& pixels, int32_t length) {
  Bridge::CallStatic("HollenPlugin", "Argb2Rgba", {pixels, length});
}

}  // namespace QuarnCore::Hollen3D_Android
