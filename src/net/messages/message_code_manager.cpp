/*
 * Gathers the declared code texts of each response class through reflection, lets a resource
 * replace them and answers lookups by response, type or name. The constructor makes one entry per
 * type of the factory. Published tables are treated as read-only: Load copies them, changes the
 * copy and stores that, so a reader that already took the old pointer finishes on consistent data.
 * Managers obtained from Instance share one Published cell and therefore see each other's loads.
 */
#include "net/messages/message_code_manager.h"

#include <algorithm>
#include <filesystem>

#include "core/text/encoding.h"
#include "core/text/strict_numbers.h"
#include "core/text/text_arg.h"
#include "core/text/text_bytes.h"
#include "files/properties.h"
#include "io/files/file_stream.h"
#include "reflection/access/property_util.h"

namespace QuarnCore::Protocol {
namespace {

using Codes = MessageCodeManager::Codes;

// Types are compared by address, which relies on TypeOf giving one object per type. A constant
// without the attribute, or of another integer type, is not a code.
bool IsCode(const FieldInfo& field) {
  return field.IsConstant && &field.FieldType() == &TypeOf<int32_t>() && field.Get<MessageCodeAttribute>();
}

// The codes of one class: those of its base, and a map of its own, made once, if it declares more.
class CodeCollector {
 public:
  // Recursion reaches the root first, so a class starts from its base's finished map. A class that
  // declares no codes gets that very map back: with two codes on the base, it holds the same two
  // entries and no copy.
  Ref<const Codes> Collect(const Type& type) {
    if (const auto* known = made_.Find(&type)) return *known;
    Ref<const Codes> inherited = type.BaseType() ? Collect(*type.BaseType()) : none_;
    const auto declared = static_cast<int32_t>(std::ranges::count_if(type.OwnFields(), IsCode));
    if (declared == 0) return inherited;
    auto codes = New<Codes>(inherited->Count() + declared);
    codes->AddAll(*inherited);
    for (const FieldInfo& field : type.OwnFields()) {
      if (!IsCode(field)) continue;
      const auto code = field.GetValue(nullptr).As<int32_t>();
      auto made = New<MessageCodeManager::ErrorCode>(type, code, *field.Get<MessageCodeAttribute>());
      try {
        // Inherited entries are in the map already, so a code declared again keeps the base's
        // text.
        codes->TryAdd(code, std::move(made));
      } catch (const std::exception&) {
        throw Exception(FormatText("AddErrorCodeError: Type={0} Code={1}", type.FullName(), code),
                        std::current_exception());
      }
    }
    made_.Add(&type, codes);
    return codes;
  }

 private:
  const Ref<const Codes> none_ = New<Codes>();
  HashMap<const Type*, Ref<const Codes>> made_;
};

std::string TextKey(std::string_view typeName, int32_t code) {
  return FormatText("{0}:{1}", typeName, code);
}

}  // namespace

std::atomic<std::shared_ptr<MessageCodeManager::Published>> MessageCodeManager::in_force_;

MessageCodeManager::ErrorCode::ErrorCode(const Type& ownerType, int32_t code, const MessageCodeAttribute& attribute)
    : Code(code), CodeAttribute(&attribute), Message(attribute.Message) {
  // Names are resolved once here, and their order decides the placeholder: the second name fills
  // {1}. A name that isn't found fails the construction, and with it that of the manager.
  for (const std::string_view name : attribute.Args) {
    const FieldInfo* field = Reflection::PropertyUtil::GetField(ownerType, name);
    if (!field) {
      throw Exception(
          FormatText("错误代码文字字段不存在: Type={0} Code={1} FieldName={2}", ownerType.FullName(), code, name));
    }
    ArgsField.push_back(field);
  }
}

std::string MessageCodeManager::ErrorCode::GetCodeMessage(const Response& response) const {
  // Without arguments the text skips formatting, so braces in it come out as they stand.
  if (ArgsField.empty()) return Message;
  try {
    std::vector<std::string> texts;
    for (const FieldInfo* field : ArgsField)
      texts.push_back(field->GetValue(static_cast<const Object*>(&response)).ToString());
    const std::vector<TextArg> args(texts.begin(), texts.end());
    return FormatText(Message, std::span<const TextArg>(args));
  } catch (const std::exception& error) {
    throw Exception(FormatText("错误代码文字错误：Type={0} Code={1} Error={2}", response.RuntimeType().FullName(),
                               response.s2c_code, error),
                    std::current_exception());
  }
}

Text MessageCodeManager::ResponseErrorCodes::GetCodeMessage(int32_t code) const {
  const auto* found = error_codes->Find(code);
  return found ? Text((*found)->Save()) : std::nullopt;
}

Text MessageCodeManager::ResponseErrorCodes::GetCodeMessage(const Response& response) const {
  const auto* found = error_codes->Find(response.s2c_code);
  return found ? Text((*found)->GetCodeMessage(response)) : std::nullopt;
}

MessageCodeManager::MessageCodeManager(const IO::ISerializerFactory& factory) {
  CodeCollector collector;
  auto tables = std::make_shared<Tables>();
  tables->factory = &factory;
  const auto codecs = factory.AllTypes();
  tables->type_codes.EnsureCapacity(static_cast<int32_t>(codecs.size()));
  for (const IO::TypeCodec* codec : codecs) {
    const std::string_view name = codec->MessageType.DefinitionName();
    tables->type_codes.Add(name, ResponseErrorCodes{name, collector.Collect(codec->MessageType)});
  }
  tables_ = New<Published>(std::move(tables));
  // Redirects later calls of Instance. Managers made before keep their own cell and tables.
  in_force_ = tables_;
}

MessageCodeManager MessageCodeManager::Instance() {
  auto tables = in_force_.load();
  if (!tables) throw InvalidOperationError("There is no message code manager yet");
  return MessageCodeManager(std::move(tables));
}

void MessageCodeManager::Load(const std::string& path) {
  auto loaded = Properties::LoadFromResource(path);
  if (!loaded) return;
  auto tables = New<Tables>(*tables_->load());
  HashMap<std::string_view, Ref<Codes>> changed;
  for (const auto& entry : *loaded) {
    const size_t colon = entry.Key.find(':');
    if (colon == std::string::npos) continue;
    ResponseErrorCodes* codes = tables->type_codes.Find(entry.Key.substr(0, colon));
    int32_t code = 0;
    if (!codes || ReadNumber(entry.Key.substr(colon + 1), code) != NumberReading::Done) continue;
    if (!codes->error_codes->ContainsKey(code)) continue;
    // Cloned at the first changed line of a class and then reused, so ten lines for one class cost
    // one clone. The map may be shared with a base or a sibling, and writing to it directly would
    // change their texts too.
    if (!changed.ContainsKey(codes->FullName)) {
      auto own = New<Codes>(*codes->error_codes);
      changed.Add(codes->FullName, own);
      codes->error_codes = own;
    }
    // The ErrorCode is shared as well, so a changed duplicate takes its place. It keeps its
    // ArgsField, so the loaded text is filled from the same fields.
    auto replaced = New<ErrorCode>(*codes->error_codes->At(code));
    replaced->Load(entry.Value.value_or(""));
    changed.At(codes->FullName)->Put(code, std::move(replaced));
  }
  // Moved only after the loop, which still reads the entries. This set is replaced whole, whereas
  // typed texts of an earlier Load stay unless a line overrides them.
  tables->text_codes = New<Properties>(std::move(*loaded));
  tables_->store(std::move(tables));
}

void MessageCodeManager::Save(const std::string& path) const {
  Properties texts;
  // One snapshot serves the whole run, so a Load in between can't mix old and new texts.
  const auto tables = tables_->load();
  for (const auto& type : tables->type_codes) {
    for (const auto& code : *type.Value.error_codes) {
      texts.Add(TextKey(type.Key, code.Key), code.Value->Message);
    }
  }
  const std::filesystem::path folder = std::filesystem::path(path).parent_path();
  if (!folder.empty()) std::filesystem::create_directories(folder);
  const std::string bytes = std::string(CUtils::UTF8_BOM.Preamble()) + CUtils::UTF8_BOM.GetBytes(texts.ToString());
  IO::ReplaceFile(path, [&](IO::Stream& output) { output.Write(BytesOfText(bytes)); });
}

Text MessageCodeManager::GetCodeMessage(const Response& response) const {
  return GetCodeMessage(response.RuntimeType(), response.s2c_code);
}

Text MessageCodeManager::GetCodeMessage(const Type& type, int32_t code) const {
  const auto tables = tables_->load();
  const ResponseErrorCodes* codes = tables->type_codes.Find(type.DefinitionName());
  return codes ? codes->GetCodeMessage(code) : Text("");
}

Text MessageCodeManager::GetCodeMessage(std::string_view typeName, int32_t code) const {
  const auto tables = tables_->load();
  // A registered class answers from its own map even when it lacks the code. The loaded lines are
  // consulted only for other names, and only after a successful Load.
  if (const ResponseErrorCodes* codes = tables->type_codes.Find(typeName)) return codes->GetCodeMessage(code);
  const Text* text = tables->text_codes ? tables->text_codes->Find(TextKey(typeName, code)) : nullptr;
  return text ? *text : Text("");
}

}  // namespace QuarnCore::Protocol
