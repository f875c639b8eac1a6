#include "net/connector/request_handler.h"

#include "net/connector/gate_connector.h"

namespace QuarnCore::SandrelClient {

RequestHandler::RequestHandler(GateConnector& client, std::string route, uint32_t send_id, ResponseCallback callback,
                               BinaryResponseCallback callback_bin)
    : Route(std::move(route)),
      client(&client),
      send_id(send_id),
      callback(std::move(callback)),
      callback_bin(std::move(callback_bin)),
      start_time_ms(client.checked_ms + client.request_timer.TotalPassTimeMS()),
      start_recv_bytes(client.TotalRecvBytes()) {}

void RequestHandler::Invoke(const Ref<IO::ISerializable>& response) const {
  client->Reporting([&] { callback(nullptr, response); });
}

void RequestHandler::InvokeBin(const IO::BinaryMessage& response) const {
  client->Reporting([&] { callback_bin(nullptr, response); });
}

void RequestHandler::Invoke(const Ref<GateException>& error) const {
  client->Reporting([&] { callback ? callback(error, nullptr) : callback_bin(error, IO::BinaryMessage::Null()); });
}

}  // namespace QuarnCore::SandrelClient
