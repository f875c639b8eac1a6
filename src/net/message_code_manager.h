#pragma once

#include <atomic>

#include "core/collections/hash_map.h"
#include "io/type_codec.h"
#include "net/message.h"
#include "net/message_code_attribute.h"

namespace QuarnCore::Protocol {

// Which text a code has for a response class: the texts declared on the class and its bases, the root's first. The
// tables never change once made, so any thread reads them while another manager, or texts that are loaded, take over.
class MessageCodeManager {
 public:
  struct ErrorCode {
    int32_t Code = 0;
    const MessageCodeAttribute* CodeAttribute = nullptr;
    std::vector<const FieldInfo*> ArgsField;  // those that the attribute names, in its order
    std::string Message;

    ErrorCode(const Type& ownerType, int32_t code, const MessageCodeAttribute& attribute);
    // The message with the response's values in it.
    std::string GetCodeMessage(const Response& response) const;
  };

  struct ResponseErrorCodes {
    std::string FullName;
    Ref<const HashMap<int32_t, ErrorCode>> error_codes;  // shared by classes that declare the same codes

    // None for a code that has no text.
    Text GetCodeMessage(int32_t code) const;
    Text GetCodeMessage(const Response& response) const;
  };

  // Gathers the codes of every type of the factory and becomes the manager in force.
  explicit MessageCodeManager(const IO::ISerializerFactory& factory);

  // The manager in force; an InvalidOperationError before there is one.
  static MessageCodeManager Instance();

  // The text as it is declared. None for a code that the class does not have, empty for a class that isn't registered.
  Text GetCodeMessage(const Response& response) const;
  Text GetCodeMessage(const Type& type, int32_t code) const;
  Text GetCodeMessage(std::string_view typeName, int32_t code) const;

 private:
  struct Tables {
    HashMap<std::string, ResponseErrorCodes> type_codes;
  };

  explicit MessageCodeManager(std::shared_ptr<const Tables> tables) : tables_(std::move(tables)) {}

  std::shared_ptr<const Tables> tables_;

  static std::atomic<std::shared_ptr<const Tables>> in_force_;
};

}  // namespace QuarnCore::Protocol
