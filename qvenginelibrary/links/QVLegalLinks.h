#pragma once

#include <optional>
#include <string>

#include "SoundInfo.h"
#include "StyleSheet.h"

struct QVLegalLinksConfig {
  std::string termsOfServiceHost{}, privacyPolicyHost{};  ///< of the maker's pages; without one, a page can't be shown
};

enum class LinkAlignment { kLeft, kRight, kCentre };

struct LegalLinksParams {
  StyleOf<TextStyle> style = TextStyle{.size = 12, .color = Colour(0)};
  const SoundInfo* buttonSound = nullptr;  ///< of a tap on a link
  // Of both links together.
  bool breakLine = false;  ///< the first one stands above the other
  LinkAlignment alignPolicy = LinkAlignment::kLeft;
};

/// Underlined links to the maker's terms and to how the player's data are treated. The pages open inside the game.
class LegalLinks : public Counted {
 public:
  LegalLinks();

  // Without a host they are empty.
  std::string getTermsOfServiceUrl() const { return urlAt(config.termsOfServiceHost); }
  std::string getPrivacyPolicyUrl() const { return urlAt(config.privacyPolicyHost); }

  Ref<Group> newTermsOfService(const LegalLinksParams& params = {}) const;
  Ref<Group> newPrivacyPolicy(const LegalLinksParams& params = {}) const;
  /// "Privacy Policy and Terms of Service", around the middle.
  Ref<Group> newPrivacyPolicyAndTermsOfService(const LegalLinksParams& params = {}) const;

 private:
  std::string urlAt(const std::string& host) const;

  const QVLegalLinksConfig config;
};

inline constexpr Handle<LegalLinks> QVLegalLinks{"qvenginelibrary.QVLegalLinks"};
