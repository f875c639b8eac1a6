/*
 * Turns the control messages of a connection into bytes and back, and gives each a line of text
 * for the logs. DoDecode reads the fields in the very order in which DoEncode of the same type
 * writes them. That order is the format on the wire, so both must change together, and with them
 * the other end.
 */
#include "net/messages/system_message.h"

#include "io/input_stream.h"
#include "io/output_stream.h"
#include "net/messages/message.h"

namespace QuarnCore::Sandrel {

std::string SystemHandshake::ToString() const {
  return "SystemHandshake: " + TextOf(user.get());
}
void SystemHandshake::DoDecode(IO::IInputStream& input) {
  user = input.GetObj<IO::ISerializable>();
  local_info = input.GetUTF();
}
void SystemHandshake::DoEncode(IO::IOutputStream& output) const {
  output.PutObj(user);
  output.PutUTF(local_info);
}

std::string SystemHandshakeAck::ToString() const {
  // Without a text only the prefix is shown.
  return "SystemHandshakeAck: " + remote_info.value_or("");
}
void SystemHandshakeAck::DoDecode(IO::IInputStream& input) {
  token = input.GetObjAs<IO::ISerializable>();
  remote_info = input.GetUTF();
  heartbeat_interval_ms = input.GetVS32();
}
void SystemHandshakeAck::DoEncode(IO::IOutputStream& output) const {
  output.PutObj(token);
  output.PutUTF(remote_info);
  output.PutVS32(heartbeat_interval_ms);
}

std::string SystemHeartbeat::ToString() const {
  return "SystemHeartbeat: " + std::to_string(time);
}
void SystemHeartbeat::DoDecode(IO::IInputStream& input) {
  time = input.GetVS64();
}
void SystemHeartbeat::DoEncode(IO::IOutputStream& output) const {
  output.PutVS64(time);
}

std::string SystemKick::ToString() const {
  return "SystemKick: " + reason.value_or("");
}
void SystemKick::DoDecode(IO::IInputStream& input) {
  reason = input.GetUTF();
}
void SystemKick::DoEncode(IO::IOutputStream& output) const {
  output.PutUTF(reason);
}

std::string TextOf(const Object* message) {
  // A handshake without a login object therefore prints as "SystemHandshake: ".
  if (!message) return {};
  if (const auto* request = dynamic_cast<const Protocol::Request*>(message)) return request->ToString();
  if (const auto* response = dynamic_cast<const Protocol::Response*>(message)) return response->ToString();
  // Objects of other types are named by their type alone, so a login object's contents stay out of
  // the log.
  return message->RuntimeType().FullName();
}

}  // namespace QuarnCore::Sandrel
