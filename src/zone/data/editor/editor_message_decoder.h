#pragma once

#include <atomic>

#include "io/io_stream_pool.h"

namespace QuarnCore::GameData::Zone::ZoneEditor {

// One editor message as one text and back: Base64 of its XML, or of its head and body. For any thread. What can't be
// decoded is raised, and so is XML that names a class which EditMessageFactory doesn't register.
struct EditorMessageDecoder {
  static inline std::atomic<bool> UseXML = true;

  static IO::IOStreamPool& Codec();
  static std::string EncodeMessage(const Ref<Object>& msg);
  static Ref<Object> DecodeMessage(std::string_view text);
  static Ref<IO::ByteArray> EncodeMessageBinary(const Ref<Object>& msg);
  static Ref<Object> DecodeMessageBinary(const Ref<IO::ByteArray>& buffer);
};

}  // namespace QuarnCore::GameData::Zone::ZoneEditor
