#pragma once

#include <string>

#include "core/streams/memory_stream.h"
#include "io/serializable.h"

namespace QuarnCore::Log {
class Logger;
}
namespace QuarnCore::IO {
class IExternalizableFactory;
}

namespace QuarnCore::GameData::Zone::ZoneEditor {

// The two forms of a file of the game-data root: one object in XML, and its binary twin, named "*.xml.bin", which holds
// the type id and the body.
struct DataFiles {
  // With includes and macros. Any failure, a missing file too, is reported to `log`, or else to the console, and gives
  // the default.
  template <class T>
  static Ref<T> LoadXmlAs(const std::string& path, Log::Logger* log, Ref<T> default_value) {
    Ref<T> loaded = LoadXmlAs(TypeOf<T>(), path, log).template As<Ref<T>>();
    return loaded ? loaded : default_value;
  }
  template <class T>
  static Ref<T> LoadXmlAs(const std::string& path, Ref<T> default_value) {
    return LoadXmlAs<T>(path, nullptr, std::move(default_value));
  }
  static Any LoadXmlAs(const Type& type, const std::string& path, Log::Logger* log);

  // None for an id that the factory doesn't know; one of another class is an InvalidCastError.
  template <class T>
  static Ref<T> LoadDataFromBin(IO::Stream& stream, const IO::IExternalizableFactory& factory) {
    return Cast<T>(LoadDataFromBin(TypeOf<T>(), stream, factory));
  }
  static Ref<IO::IExternalizable> LoadDataFromBin(const Type& type, IO::Stream& stream,
                                                  const IO::IExternalizableFactory& factory);

  template <class T>
  static Ref<T> DataFromXML(std::string_view text) {
    return DataFromXML(TypeOf<T>(), text).template As<Ref<T>>();
  }
  static Any DataFromXML(const Type& type, std::string_view text);
  // Never fails: an error stands in the text.
  static std::string DataToXmlText(const Any& data);
  static Ref<IO::ByteArray> DataToBin(const Ref<IO::IExternalizable>& data, const IO::IExternalizableFactory& factory);
  // A file that is there is replaced once the new one is whole.
  static Ref<IO::ByteArray> SaveDataToBin(const std::string& file, const Ref<IO::IExternalizable>& data,
                                          const IO::IExternalizableFactory& factory);
  // Whether the object has the same XML before and behind a way through its binary form. False after any failure.
  static bool ValidateBin(const Ref<IO::IExternalizable>& data, const IO::IExternalizableFactory& factory,
                          std::string& xml, std::string& retxml);
};

}  // namespace QuarnCore::GameData::Zone::ZoneEditor
