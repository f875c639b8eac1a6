/*
 * Starts the data layer, then describes the protocol's bases, ItemType and the types from
 * Codec::AddTypes in one module and registers that with reflection.
 */
#include "protocol/start_protocol.h"

#include "data/start_data.h"
#include "net/framed/net_message.h"
#include "net/messages/message.h"
#include "protocol/codec_tables.h"
#include "protocol/data/item_type.h"
#include "protocol/struct_mappings.h"
#include "reflection/access/reflection_util.h"

namespace Tabrine::Core {

void StartProtocol() {
  using namespace QuarnCore;
  using namespace QuarnCore::Protocol;
  StartData();
  static const Module& module = *[] {
    auto* made =
        new Module{"Tabrine.Core",
                   {&TypeOf<IMessage>, &TypeOf<NetMessage>, &TypeOf<Request>, &TypeOf<Response>, &TypeOf<Notify>,
                    &TypeOf<QuarnCore::ORM::IBinaryStructMapping>, &TypeOf<QuarnCore::ORM::ITextStructMapping>,
                    &TypeOf<QuarnCore::ORM::IStructWrapper>, &TypeOf<Data::ItemType>}};
    // Added before the module leaves the lambda, so RegistAssembly below gets the full list.
    Codec::AddTypes(*made);
    return made;
  }();
  // Runs on every call, with the same module each time, since the static is made once.
  Reflection::ReflectionUtil::RegistAssembly(module);
}

}  // namespace Tabrine::Core
