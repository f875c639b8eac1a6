/*
 * Resolves host names to addresses that can be connected to, and offers helpers for endpoints,
 * "host:port" texts and mapped addresses. GetIPAddress is the centre: it accepts a literal at
 * once, or else looks the name up within a time limit and lets AddressChoice pick a family, with a
 * trial connection as the probe. The endpoint functions build on it, so they too report an
 * unresolved host by an IOError.
 */
#include "net/transport/ip_util.h"

#include <fcntl.h>
#include <netdb.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <charconv>
#include <chrono>
#include <cstdio>
#include <cstring>
#include <future>
#include <system_error>
#include <thread>

#include "core/errors.h"
#include "core/log/exception_ext.h"
#include "net/transport/address_choice.h"

namespace QuarnCore::Net {
namespace {

using SteadyClock = std::chrono::steady_clock;
using std::chrono::milliseconds;

// The most a single trial connection may take, even when more of the caller's limit is left.
constexpr milliseconds kProbeLimit{3000};

// Never below zero: poll takes a negative time-out as "wait for ever".
milliseconds Left(SteadyClock::time_point end) {
  return std::max(std::chrono::duration_cast<milliseconds>(end - SteadyClock::now()), milliseconds(0));
}

IPHostEntry LookUp(const std::string& host) {
  addrinfo hints{};
  // Without a socket type, getaddrinfo would list the same address once for each type.
  hints.ai_socktype = SOCK_STREAM;
  hints.ai_flags = AI_CANONNAME;
  addrinfo* list = nullptr;
  if (int error = getaddrinfo(host.c_str(), nullptr, &hints, &list)) {
    throw IOError(host + " : " + gai_strerror(error));
  }
  // Frees the list also when copying an address throws.
  const std::unique_ptr<addrinfo, decltype(&freeaddrinfo)> owner(list, &freeaddrinfo);

  IPHostEntry entry;
  if (list->ai_canonname) entry.HostName = list->ai_canonname;
  for (const addrinfo* at = list; at; at = at->ai_next) {
    if (at->ai_family == AF_INET) {
      // Already in network order, as IPAddress expects, so the bytes are copied unchanged.
      const auto& address = reinterpret_cast<const sockaddr_in*>(at->ai_addr)->sin_addr;
      entry.AddressList.emplace_back(std::span(reinterpret_cast<const uint8_t*>(&address), 4));
    } else if (at->ai_family == AF_INET6) {
      const auto& address = *reinterpret_cast<const sockaddr_in6*>(at->ai_addr);
      entry.AddressList.emplace_back(std::span(address.sin6_addr.s6_addr), address.sin6_scope_id);
    }
  }
  return entry;
}

// The platform's look-up knows no time limit: one that is late ends by itself, on its own thread.
std::optional<IPHostEntry> LookUp(const std::string& host, milliseconds limit) {
  // The host is captured by value because the thread may outlive this call. The future of a
  // packaged_task does not wait in its destructor, as one from std::async would.
  std::packaged_task<IPHostEntry()> task([host] { return LookUp(host); });
  auto answer = task.get_future();
  std::thread(std::move(task)).detach();
  // No value means too late; a look-up that failed in time throws its IOError from get() instead.
  if (answer.wait_for(limit) != std::future_status::ready) return std::nullopt;
  return answer.get();
}

[[noreturn]] void FailWithCode(int code) {
  throw IOError(std::system_category().message(code));
}

// Expects a non-blocking socket; on a blocking one, connect itself would wait and the limit would
// not hold. Returning normally means connected, and every failure is thrown.
void Connect(int socket, const IPAddress& address, int32_t port, milliseconds limit) {
  sockaddr_storage target{};
  socklen_t size;
  if (address.Family() == AddressFamily::IPv4) {
    auto& to = reinterpret_cast<sockaddr_in&>(target);
    to.sin_family = AF_INET;
    to.sin_port = htons(static_cast<uint16_t>(port));
    std::memcpy(&to.sin_addr, address.Bytes().data(), 4);
    size = sizeof to;
  } else {
    auto& to = reinterpret_cast<sockaddr_in6&>(target);
    to.sin6_family = AF_INET6;
    to.sin6_port = htons(static_cast<uint16_t>(port));
    to.sin6_scope_id = address.ScopeId();
    std::memcpy(&to.sin6_addr, address.Bytes().data(), 16);
    size = sizeof to;
  }
  if (connect(socket, reinterpret_cast<const sockaddr*>(&target), size) == 0) return;
  // EINPROGRESS is the usual answer of a non-blocking socket: the attempt goes on, and poll waits
  // for its end.
  if (errno != EINPROGRESS) FailWithCode(errno);

  pollfd waiting{socket, POLLOUT, 0};
  if (poll(&waiting, 1, static_cast<int>(limit.count())) <= 0) FailWithCode(ETIMEDOUT);
  // A socket becomes writable when the attempt has ended, whether well or badly; only SO_ERROR
  // tells which.
  int error = 0;
  socklen_t length = sizeof error;
  getsockopt(socket, SOL_SOCKET, SO_ERROR, &error, &length);
  if (error) FailWithCode(error);
}

// Tests by opening a TCP connection to the very port that is wanted and closing it again. Errors
// are printed and become false, so the choice can go on to the other family.
bool Ping(const IPAddress& address, int32_t port, milliseconds limit) {
  std::printf("Check Connect : %s\n", address.ToString().c_str());
  const int family = address.Family() == AddressFamily::IPv4 ? AF_INET : AF_INET6;
  const int probe = socket(family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
  bool connected = false;
  try {
    if (probe < 0) FailWithCode(errno);
    Connect(probe, address, port, limit);
    connected = true;
  } catch (const std::exception& error) {
    ExceptionExt::PrintStackTrace(error, "Check Connect Error : " + address.ToString() + " : ");
  }
  // Reached after success and failure alike; the descriptor is negative only when no socket could
  // be made.
  if (probe >= 0) close(probe);
  return connected;
}

// An empty list counts as neither family, whereas all_of alone would call it both.
bool AreAll(const std::vector<IPAddress>& addresses, AddressFamily family) {
  return !addresses.empty() &&
         std::ranges::all_of(addresses, [&](const IPAddress& it) { return it.Family() == family; });
}

}  // namespace

std::vector<IPAddress> IPUtil::GetIPAddress(const std::string& host, int32_t port, AddressFamily& family,
                                            Ref<IPHostEntry>& dns_entries, int32_t limit_ms) {
  // One for the whole process: the family found reachable for one host also decides for later
  // ones.
  static AddressChoice choice;

  dns_entries = nullptr;
  // A literal needs neither look-up nor probe, and leaves dns_entries null.
  if (const auto literal = IPAddress::TryParse(host)) {
    family = literal->Family();
    return {*literal};
  }
  // One deadline for the look-up and both probes together.
  const auto end = SteadyClock::now() + milliseconds(limit_ms);
  std::vector<IPAddress> addresses;
  if (auto entry = LookUp(host, milliseconds(limit_ms))) {
    dns_entries = New<IPHostEntry>(std::move(*entry));
    AddressChoice::Probe probe;
    if (!IgnoreCheckIPv6) {
      // The time left is worked out when the probe runs. With a limit of 5000 ms and a look-up of
      // 3500, the first probe gets 1500 rather than 3000; if it uses that up, the second gets 0.
      probe = [&](const IPAddress& address) { return Ping(address, port, std::min(kProbeLimit, Left(end))); };
    }
    addresses = choice.Choose(dns_entries->AddressList, probe);
  }
  // A late look-up, an empty answer and a host whose two families both fail the probe all end
  // here.
  if (addresses.empty()) throw IOError("Host Not Resolved : " + host);
  // The choice holds a single family, so the first address speaks for all.
  family = addresses.front().Family();
  return addresses;
}

std::vector<IPEndPoint> IPUtil::GetIPEndPoints(const std::string& host, int32_t port, AddressFamily& family,
                                               Ref<IPHostEntry>& dns_entries) {
  std::vector<IPEndPoint> endpoints;
  for (const IPAddress& address : GetIPAddress(host, port, family, dns_entries)) endpoints.push_back({address, port});
  return endpoints;
}

bool IPUtil::TryGetIPAddress(const std::string& host, int32_t port, std::optional<IPAddress>& address,
                             AddressFamily& family, Ref<IPHostEntry>& dns_entries) {
  // front() relies on GetIPAddress throwing rather than returning an empty list. Failure therefore
  // leaves as an exception, and the result is true whenever there is one.
  address = GetIPAddress(host, port, family, dns_entries).front();
  return true;
}

bool IPUtil::TryGetIPEndPoint(const std::string& host, int32_t port, std::optional<IPEndPoint>& endpoint,
                              AddressFamily& family, Ref<IPHostEntry>& dns_entries) {
  endpoint = GetIPEndPoints(host, port, family, dns_entries).front();
  return true;
}

std::optional<IPEndPoint> IPUtil::ToIPEndPoint(const std::string& host, int32_t port) {
  std::optional<IPEndPoint> endpoint;
  AddressFamily family;
  Ref<IPHostEntry> entries;
  TryGetIPEndPoint(host, port, endpoint, family, entries);
  return endpoint;
}

// None only for a text that is not "host:port"; a host that can't be resolved throws.
std::optional<IPEndPoint> IPUtil::ToIPEndPoint(const std::string& address) {
  Text host;
  int32_t port;
  return TryParseHostPort(address, host, port) ? ToIPEndPoint(*host, port) : std::nullopt;
}

bool IPUtil::TryParseHostPort(const std::string& addr, Text& host, int32_t& port) {
  host.reset();
  port = 0;
  const size_t colon = addr.find(':');
  // Exactly one colon is allowed, which also turns away IPv6 literals.
  if (colon == std::string::npos || addr.find(':', colon + 1) != std::string::npos) return false;
  host = addr.substr(0, colon);
  const char* end = addr.data() + addr.size();
  int32_t number = 0;
  const auto [last, error] = std::from_chars(addr.data() + colon + 1, end, number);
  // "game:80" gives "game" and 80. "game:" has no digits and "game:80x" stops before the end, so
  // both fail, with the host already set and the port still 0.
  if (error != std::errc() || last != end) return false;
  port = number;
  return true;
}

bool IPUtil::IsOnlyIPv6(const std::vector<IPAddress>& addresses) {
  return AreAll(addresses, AddressFamily::IPv6);
}
bool IPUtil::IsOnlyIPv4(const std::vector<IPAddress>& addresses) {
  return AreAll(addresses, AddressFamily::IPv4);
}

IPAddress IPUtil::MapToIPv6(const IPAddress& addr) {
  if (addr.Family() != AddressFamily::IPv4) throw ArgumentError("Must pass an IPv4 address to MapToIPv6");
  return MapToIPv6(addr.ToString());
}

IPAddress IPUtil::MapToIPv6(const std::string& ipv4str) {
  return IPAddress::Parse("::ffff:" + ipv4str);
}

bool IPUtil::IsIPv4MappedToIPv6(const IPAddress& addr) {
  constexpr uint8_t prefix[12] = {0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0xff, 0xff};
  // The family is checked first because an IPv4 address has only four bytes, too few for
  // first(12).
  return addr.Family() == AddressFamily::IPv6 && std::ranges::equal(addr.Bytes().first(12), prefix);
}

Text IPUtil::GetDefaultHost(AddressFamily family) {
  try {
    // Zeroed, with the last byte held back from gethostname, so the name is terminated even if it
    // is cut off.
    char name[256] = {};
    if (gethostname(name, sizeof name - 1) != 0) return std::nullopt;
    const auto entry = LookUp(name, milliseconds(kResolveLimitMS));
    if (!entry) return std::nullopt;
    // The first address of the wanted family; none found, a late look-up and an error all give no
    // value.
    const auto found = std::ranges::find(entry->AddressList, family, &IPAddress::Family);
    return found == entry->AddressList.end() ? Text() : found->ToString();
  } catch (const std::exception&) {
    return std::nullopt;
  }
}

}  // namespace QuarnCore::Net
