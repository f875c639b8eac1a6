#pragma once

#include <cstdint>
#include <string>

namespace QuarnCore::Client {

struct App {
  static constexpr uint16_t csVersion = 0;

  static std::string GetAppVersion();
  static uint16_t GetCsVersion() { return csVersion; }
};

struct ProductLineDefine {
  static constexpr const char* PRODUCT_LINE_60000 = "60000";
  static constexpr const char* PRODUCT_LINE_60001 = "60001";
  static constexpr const char* PRODUCT_LINE_70000 = "70000";
  static constexpr const char* PRODUCT_LINE_100000 = "100000";
  static constexpr const char* PRODUCT_LINE_100000TEST = "100000test";
  static constexpr const char* PRODUCT_LINE_200000 = "200000";
  static constexpr const char* PRODUCT_LINE_200000TEST = "200000test";
  static constexpr const char* PRODUCT_LINE_DEV = "dev";
  static constexpr const char* PRODUCT_LINE_101 = "101";

  // The name of its constant.
  static std::string GetMacroByProductLine(std::string productLine);
};

// Versions, partner values and limits of input. The three lengths last as long as the engine; 0 brings back the
// default.
class PublicConst {
 public:
  static PublicConst& Instance();

  static constexpr const char* ClientVersion = "1.1.1";
  static constexpr const char* GITVersion = "20071";
  static constexpr int32_t LogicVersion = 20071;
  static constexpr const char* ClientRegion = "CHN";
  static constexpr int32_t OSType = 6;
  static constexpr float crossFadeLength = 0.15f;

  // Settings of the deployment.
  static std::string OstraGame_id();
  static std::string Ostra_token();
  static std::string Ostra_Key();

  static int32_t AccountLength() { return Or(Instance().accountLength_, 8); }
  static void SetAccountLength(int32_t length) { Instance().accountLength_ = length; }
  static int32_t PasswordLength() { return Or(Instance().passwordLength_, 12); }
  static void SetPasswordLength(int32_t length) { Instance().passwordLength_ = length; }
  static int32_t RoleNameLength() { return Or(Instance().roleNameLength_, 10); }
  static void SetRoleNameLength(int32_t length) { Instance().roleNameLength_ = length; }

 private:
  static int32_t Or(int32_t length, int32_t otherwise) { return length != 0 ? length : otherwise; }

  int32_t accountLength_ = 0;
  int32_t passwordLength_ = 0;
  int32_t roleNameLength_ = 0;
};

}  // namespace QuarnCore::Client
