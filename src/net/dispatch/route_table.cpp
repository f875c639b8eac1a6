#include "net/dispatch/route_table.h"

#include "io/io_util.h"

namespace QuarnCore::Net {

std::vector<int32_t> RoutesWithSubTypes(const IO::ISerializerFactory& codec, int32_t route, const Type* base) {
  std::vector<const IO::TypeCodec*> sub_types;
  if (base) IO::IOUtil::GetAllSubTypes(codec, *base, sub_types);
  std::vector<int32_t> routes = {route};
  for (const IO::TypeCodec* sub_type : sub_types) routes.push_back(sub_type->MessageID);
  return routes;
}

}  // namespace QuarnCore::Net
