/*
 * Builds the module that describes the protocol's types: a fixed list of bases and ItemType,
 * extended by Codec::AddTypes. It also refers to DataTypes.
 */
#include "protocol/protocol_types.h"

#include "data/data_types.h"
#include "net/framed/net_message.h"
#include "net/messages/message.h"
#include "protocol/codec_tables.h"
#include "protocol/data/item_type.h"
#include "protocol/struct_mappings.h"
#include "reflection/type.h"

namespace Tabrine::Core {

const QuarnCore::Module& ProtocolTypes() {
  using namespace QuarnCore;
  using namespace QuarnCore::Protocol;
  // The lambda runs on the first call only. Its module is never deleted, so the returned reference
  // holds until the program ends.
  static const Module& module = *[] {
    auto* made =
        new Module{"Tabrine.Core",
                   {&TypeOf<IMessage>, &TypeOf<NetMessage>, &TypeOf<Request>, &TypeOf<Response>, &TypeOf<Notify>,
                    &TypeOf<QuarnCore::ORM::IBinaryStructMapping>, &TypeOf<QuarnCore::ORM::ITextStructMapping>,
                    &TypeOf<QuarnCore::ORM::IStructWrapper>, &TypeOf<Data::ItemType>},
                   {&DataTypes}};
    Codec::AddTypes(*made);
    return made;
  }();
  return module;
}

}  // namespace Tabrine::Core
