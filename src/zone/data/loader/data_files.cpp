/*
 * Turns a game-data object into XML or binary form and back. The binary form starts with a type
 * id, which the factory maps to a class; an object of that class then reads its own body from the
 * same stream. An XML file that fails to load is reported and gives an empty result, while errors
 * in reading or writing the binary form go to the caller.
 */
#include "zone/data/loader/data_files.h"

#include <iostream>

#include "core/log/exception_ext.h"
#include "core/log/logger.h"
#include "data/xml/xml_util.h"
#include "io/files/file_stream.h"
#include "io/io_util.h"
#include "io/memory_streams.h"
#include "reflection/access/reflection_util.h"
#include "zone/data/zone_data_types.h"

namespace QuarnCore::GameData::Zone::ZoneEditor {

Any DataFiles::LoadXmlAs(const Type& type, const std::string& path, Log::Logger* log) {
  // Stands before the try, so a failure to register the types reaches the caller instead of being
  // reported as a bad file.
  Reflection::ReflectionUtil::RegistAssembly(ZoneDataTypes());
  try {
    const Xml::XmlDocument document = Xml::XmlUtil::LoadXML(path, true);
    // Thrown so that a missing file takes the same way as a malformed one: reported with its path,
    // then an empty Any.
    if (!document) throw IOError("File not found");
    return Xml::XmlUtil::XmlToObject(type, *document);
  } catch (const std::exception& error) {
    const std::string text = "LoadXml Error : " + path + "\n" + error.what();
    if (log) {
      log->Error(text, error);
    } else {
      std::cout << text << ExceptionExt::StackTrim(error) << std::endl;
    }
    return {};
  }
}

Ref<IO::IExternalizable> DataFiles::LoadDataFromBin(const Type& type, IO::Stream& stream,
                                                    const IO::IExternalizableFactory& factory) {
  IO::InputStream input(&stream, &factory);
  const Type* stored = factory.GetType(input.GetS32());
  if (!stored) return nullptr;
  // Checked before the object is created, so nothing of a wrong class's body is read.
  if (!type.Accepts(*stored)) throw InvalidCastError("Can not cast " + stored->FullName() + " to " + type.FullName());
  const auto data = stored->Create().As<Ref<IO::IExternalizable>>();
  data->ReadExternal(input);
  return data;
}

Any DataFiles::DataFromXML(const Type& type, std::string_view text) {
  Reflection::ReflectionUtil::RegistAssembly(ZoneDataTypes());
  return Xml::XmlUtil::XmlTextToObject(type, text);
}

std::string DataFiles::DataToXmlText(const Any& data) {
  return Xml::XmlUtil::DataToXmlText(data);
}

Ref<IO::ByteArray> DataFiles::DataToBin(const Ref<IO::IExternalizable>& data,
                                        const IO::IExternalizableFactory& factory) {
  return IO::IOUtil::ObjectToBin(factory, data);
}

Ref<IO::ByteArray> DataFiles::SaveDataToBin(const std::string& file, const Ref<IO::IExternalizable>& data,
                                            const IO::IExternalizableFactory& factory) {
  const auto bytes = DataToBin(data, factory);
  // The bytes are complete before the file is touched, so a failure to serialize leaves the old
  // file as it was.
  IO::ReplaceFile(file, [&](IO::Stream& output) { output.Write({bytes->begin(), bytes->end()}); });
  return bytes;
}

bool DataFiles::ValidateBin(const Ref<IO::IExternalizable>& data, const IO::IExternalizableFactory& factory,
                            std::string& xml, std::string& retxml) {
  return Xml::XmlUtil::ValidateBin(data, factory, xml, retxml);
}

}  // namespace QuarnCore::GameData::Zone::ZoneEditor
