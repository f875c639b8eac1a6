#pragma once

#include <string>

#include "client/network/http/http_request.h"

namespace QuarnCore::Client {

enum class SignedBody { Base64, Plain };

// Posts JSON as the account service wants it: the address gets the time manager's time, and the MD5 of the JSON, the
// signing key and that time. Each post has a component of its own on the start-up object, until it is answered.
void PostSigned(const std::string& url, const std::string& json, SignedBody body, int32_t msgId,
                HttpRequest::Response response);

std::string WithoutByteOrderMarks(std::string_view text);

}  // namespace QuarnCore::Client
