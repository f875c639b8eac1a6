/*
 * Opens the network layer to scripts: messages, socket records, the socket manager, address
 * helpers and the text download. BindNetwork calls one function for each group. Messages are named
 * by their full class name, which MessageClass turns into a type, and addresses travel as text,
 * which ScriptedIPUtil converts in both directions. The rest is bound to the C++ members directly
 * or through short lambdas.
 */
#include "client/bindings/script_classes.h"
#include "client/network/game_scene_mgr.h"
#include "client/network/http/text_download.h"
#include "lua/binder.h"
#include "lua/fields_by_name.h"
#include "net/messages/message.h"
#include "net/transport/ip_util.h"
#include "reflection/access/reflection_util.h"

namespace QuarnCore::Client {
namespace {

// Looks up a class by its full name and accepts it only if it is serializable, so a script can't
// create or listen for other reflected types. An unknown name and an unsuitable type raise the
// same ArgumentError.
const Type& MessageClass(std::string_view fullName) {
  const Type* type = Reflection::ReflectionUtil::GetType(fullName);
  if (!type || !TypeOf<IO::ISerializable>().Accepts(*type)) {
    throw ArgumentError("No such message or record: " + std::string(fullName));
  }
  return *type;
}

void BindMessages(Lua::Binder& binder) {
  using SandrelClient::PushHandler;
  // Messages need no binding of their own: a member that isn't bound by name falls to the two
  // handlers at the end, which reach the field by its name. A new message class is therefore
  // usable as soon as the reflection knows it.
  binder.Class<IO::ISerializable>("QuarnCore.IO.ISerializable")
      .Static("Create", [](std::string_view fullName) { return MessageClass(fullName).Create(); })
      .Static("FullName", [](const IO::ISerializable& it) { return it.RuntimeType().FullName(); })
      .Add(Lua::Role::Getter, Lua::kOtherMembers, Lua::FieldGetterByName())
      .Add(Lua::Role::Setter, Lua::kOtherMembers, Lua::FieldSetterByName());
  // Naming ISerializable as the base gives a response the access to fields by name as well.
  binder.Class<Protocol::Response, IO::ISerializable>(TypeOf<Protocol::Response>().FullName())
      .Static("CheckSuccess", &Protocol::Response::CheckSuccess)
      .Property("IsSuccess", &Protocol::Response::IsSuccess)
      .Method("ToString", &Protocol::Response::ToString);
  binder.Class<GateException>("QuarnCore.SandrelClient.GateException")
      .Property("Message", &GateException::Message)
      .Property("StackTrace", &GateException::StackTrace)
      .ReadOnly("Timeout", &GateException::Timeout);
  binder.Class<PushHandler>("QuarnCore.SandrelClient.PushHandler")
      .Property("Route", &PushHandler::Route)
      .Method("Clear", &PushHandler::Clear);
  binder.Enum<CloseReason>();
}

void BindSocketRecords(Lua::Binder& binder) {
  using Net = VQNetManage;
  using Options = Net::PackExtData;
  binder.Enum<Net::SocketType>();
  binder.Enum<Net::NetWorkState>();
  // A script makes these options with two flags and a callback and passes them along with a
  // request. GameSceneMgr reads IsShowError from them when the request ends.
  binder.Class<Options>("VQNetManage+PackExtData")
      .Constructor<bool, bool, std::function<void()>>()
      .Field("IsWaiting", &Options::IsWaiting)
      .Field("IsShowError", &Options::IsShowError)
      .Field("TimeOutCb", &Options::TimeOutCb);
  // The state of the connection belongs to the connector, so both properties ask it anew at each
  // read.
  binder.Class<Net::NetworkClient>("Tabrine.Client.Core.DovrantClient")
      .Property("IsConnected", [](Net::NetworkClient& it) { return it.Connector().IsConnected(); })
      .Property("CurrentPing", [](Net::NetworkClient& it) { return it.Connector().CurrentPing(); })
      .Method("ToString", &Net::NetworkClient::ToString);
}

void BindSocketManager(Lua::Binder& binder) {
  using Net = VQNetManage;
  // The request events are bound with accessors, so scripts subscribe to the same events that
  // GameSceneMgr::InitNetWork does.
  binder.Class<Net>("VQNetManage")
      .Constant("WAIT_TIME", Net::WAIT_TIME)
      .StaticProperty("Instance", &Net::Instance)
      .Static("IsReachable", &Net::IsReachable)
      .Field("server_connecting", &Net::server_connecting)
      .Property("NetClient", &Net::NetClient)
      .Property("IsNet", &Net::IsNet)
      .Method("InitNetWork", &Net::InitNetWork)
      .Method("Update", &Net::Update)
      .Method("RequestBinary", &Net::RequestBinary)
      .Method("NotifyBinary", &Net::NotifyBinary)
      .Method("ListenBinary", &Net::ListenBinary)
      .Method("Request", &Net::Request)
      .Method("Listen",
              [](Net& it, std::string_view fullName, SandrelClient::PushCallback callback) {
                // Listen needs a type, while a script has just the name; an unsuitable name raises
                // its error here, before anything is registered.
                return it.Listen(MessageClass(fullName), callback);
              })
      .Method("Notify", &Net::Notify)
      .Method("Disconnect", &Net::Disconnect)
      .Method("IsGateSocketConnected", &Net::IsGateSocketConnected)
      .Method("IsGameSocketConnected", &Net::IsGameSocketConnected)
      .Method("IsGameEntered", &Net::IsGameEntered)
      .Method("AttachObserverGate", &Net::AttachObserverGate)
      .Method("DetachObserverGate", &Net::DetachObserverGate)
      .Method("AttachObserverGame", &Net::AttachObserverGame)
      .Method("DetachObserverGame", &Net::DetachObserverGame)
      .Method("GetDefaultError", &Net::GetDefaultError)
      .EventWithAccessors("OnBeforeRequest", &Net::OnBeforeRequest)
      .EventWithAccessors("OnRequestStart", &Net::OnRequestStart)
      .EventWithAccessors("OnRequestEnd", &Net::OnRequestEnd);
  // The observer base is named so that a script can pass the manager where an observer is wanted,
  // as in AttachObserverGame. Reconnecting can be read and set.
  binder.Class<GameSceneMgr, IOrvelNetObserver>("GameSceneMgr")
      .StaticProperty("Instance", &GameSceneMgr::Instance)
      .Property("Reconnecting", &GameSceneMgr::Reconnecting, &GameSceneMgr::SetReconnecting)
      .Method("OnBeforeRequestEvent", &GameSceneMgr::OnBeforeRequestEvent)
      .Method("OnRequestStartEvent", &GameSceneMgr::OnRequestStartEvent)
      .Method("OnRequestEndEvent", &GameSceneMgr::OnRequestEndEvent)
      .Method("ReConnect", &GameSceneMgr::ReConnect)
      .Method("TryReConnect", &GameSceneMgr::TryReConnect)
      .Method("ExitGame", &GameSceneMgr::ExitGame);
}

// To scripts an address is its text, an end point "address:port", and a family "IPv4" or "IPv6".
struct ScriptedIPUtil {
  using IPUtil = Net::IPUtil;
  using Texts = Ref<Array<std::string>>;
  using Entry = Ref<Net::IPHostEntry>;

  template <class Address>
  static Texts TextsOf(const std::vector<Address>& addresses) {
    // Sized beforehand, because transform writes into existing elements and appends none. An empty
    // list gives an empty array, not a missing one.
    const auto texts = New<Array<std::string>>(static_cast<int32_t>(addresses.size()));
    std::ranges::transform(addresses, texts->begin(), &Address::ToString);
    return texts;
  }
  template <class Address>
  static Text TextOf(const std::optional<Address>& address) {
    // No address becomes no text, which a script can tell apart from an empty string.
    return address ? Text(address->ToString()) : std::nullopt;
  }
  // The list itself must exist. The two IsOnly bindings test it first and answer false for a
  // missing one.
  static std::vector<Net::IPAddress> Parse(const Texts& texts) {
    std::vector<Net::IPAddress> addresses;
    for (const std::string& text : *texts) addresses.push_back(Net::IPAddress::Parse(text));
    return addresses;
  }
  // Anything other than IPv4 is called IPv6.
  static std::string NameOf(Net::AddressFamily family) { return family == Net::AddressFamily::IPv4 ? "IPv4" : "IPv6"; }

  // The family and the entry are results as well, written through the references. The family
  // arrives as an enum in `found`, so it can be named only after the lookup has filled it.
  static Texts GetIPAddress(const std::string& host, int32_t port, std::string& family, Entry& entry) {
    Net::AddressFamily found{};
    const Texts texts = TextsOf(IPUtil::GetIPAddress(host, port, found, entry));
    family = NameOf(found);
    return texts;
  }
  static Texts GetIPEndPoints(const std::string& host, int32_t port, std::string& family, Entry& entry) {
    Net::AddressFamily found{};
    const Texts texts = TextsOf(IPUtil::GetIPEndPoints(host, port, found, entry));
    family = NameOf(found);
    return texts;
  }
  // Serves addresses and end points alike: the lookup to call is a template argument, so each
  // binding is a plain function with a fixed signature. The outputs are written whether or not the
  // lookup succeeds, so a script should look at the returned flag before it uses them.
  template <class Address,
            bool (*kTry)(const std::string&, int32_t, std::optional<Address>&, Net::AddressFamily&, Entry&)>
  static bool TryGet(const std::string& host, int32_t port, Text& first, std::string& family, Entry& entry) {
    std::optional<Address> address;
    Net::AddressFamily found{};
    // Must come before the next two lines, which translate what it stores in `address` and
    // `found`. If `address` stays empty, `first` becomes no text.
    const bool any = kTry(host, port, address, found, entry);
    first = TextOf(address);
    family = NameOf(found);
    return any;
  }
};

// The IPv6 switch is read with load and written by assignment, so it needs lambdas instead of a
// plain field binding. ToIPEndPoint is bound twice under one name, with the address alone or with
// host and port. GetDefaultHost takes "IPv6" literally; any other text, "ipv6" included, means
// IPv4.
void BindAddresses(Lua::Binder& binder) {
  using Net::IPUtil, Net::IPAddress, Net::AddressFamily;
  using Scripted = ScriptedIPUtil;
  using Name = const std::string&;
  // clang-format off
  binder.Class<IPUtil>("QuarnCore.Net.IPUtil")
      .StaticProperty("IgnoreCheckIPv6", [] { return IPUtil::IgnoreCheckIPv6.load(); }, [](bool on) { IPUtil::IgnoreCheckIPv6 = on; })
      .Static("GetIPAddress", &Scripted::GetIPAddress)
      .Static("GetIPEndPoints", &Scripted::GetIPEndPoints)
      .Static("TryGetIPAddress", &Scripted::TryGet<IPAddress, &IPUtil::TryGetIPAddress>)
      .Static("TryGetIPEndPoint", &Scripted::TryGet<Net::IPEndPoint, &IPUtil::TryGetIPEndPoint>)
      .Static("ToIPEndPoint", [](Name address) { return Scripted::TextOf(IPUtil::ToIPEndPoint(address)); })
      .Static("ToIPEndPoint", [](Name host, int32_t port) { return Scripted::TextOf(IPUtil::ToIPEndPoint(host, port)); })
      .Static("IsOnlyIPv6", [](const Scripted::Texts& all) { return all && IPUtil::IsOnlyIPv6(Scripted::Parse(all)); })
      .Static("IsOnlyIPv4", [](const Scripted::Texts& all) { return all && IPUtil::IsOnlyIPv4(Scripted::Parse(all)); })
      .Static("MapToIPv6", [](Name address) { return IPUtil::MapToIPv6(address).ToString(); })
      .Static("IsIPv4MappedToIPv6", [](Name address) { return IPUtil::IsIPv4MappedToIPv6(IPAddress::Parse(address)); })
      .Static("TryParseHostPort", &IPUtil::TryParseHostPort)
      .Static("GetDefaultHost", [](Name family) { return IPUtil::GetDefaultHost(family == "IPv6" ? AddressFamily::IPv6 : AddressFamily::IPv4); });
  // AddressList builds a new array of texts at each read, so changing that array leaves the entry
  // as it was. A script that needs it repeatedly does better to keep it.
  binder.Class<Net::IPHostEntry>("QuarnCore.Net.IPHostEntry")
      .ReadOnly("HostName", &Net::IPHostEntry::HostName)
      .Property("AddressList", [](Net::IPHostEntry& it) { return Scripted::TextsOf(it.AddressList); });
  // clang-format on
}

}  // namespace

void BindNetwork(Lua::Binder& binder) {
  BindMessages(binder);
  BindSocketRecords(binder);
  BindSocketManager(binder);
  BindAddresses(binder);
  // Inst can be assigned, so a script may replace the component that OnCreate registered.
  // DownObject runs as a routine of the component it is called on.
  binder.Class<BattleData>("BattleData")
      .StaticProperty("Inst", &BattleData::Inst, &BattleData::SetInst)
      .Method("DownObject", &BattleData::DownObject)
      .Method("SendEmail", &BattleData::SendEmail);
}

}  // namespace QuarnCore::Client
