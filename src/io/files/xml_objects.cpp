/*
 * Turns objects into XML text and back through two process-wide functions, so Install has to run
 * before ToText or FromText.
 */
#include "io/files/xml_objects.h"

namespace QuarnCore::IO {

namespace {
XmlObjects::Writer installed_writer = nullptr;
XmlObjects::Reader installed_reader = nullptr;
}  // namespace

// A later call replaces both, and a null makes its use fail again.
void XmlObjects::Install(Writer writer, Reader reader) {
  installed_writer = writer;
  installed_reader = reader;
}

std::string XmlObjects::ToText(const Any& data) {
  if (!installed_writer) throw NotSupportedError("No XML form of objects is installed");
  return installed_writer(data, "root");
}

Any XmlObjects::FromText(std::string_view xml, const Type& type) {
  if (!installed_reader) throw NotSupportedError("No XML form of objects is installed");
  return installed_reader(xml, type);
}

}  // namespace QuarnCore::IO
