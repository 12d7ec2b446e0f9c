/*
 * Wraps OpenSSL's one-call functions for hashing, signing, encoding and comparing, with strings as
 * plain byte containers. The functions share no state.
 */
#include "Digest.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/hmac.h>

#include <array>
#include <cstdio>

std::string sha1Text(std::string_view text) {
  std::array<unsigned char, EVP_MAX_MD_SIZE> digest{};
  unsigned int size = 0;
  EVP_Digest(text.data(), text.size(), digest.data(), &size, EVP_sha1(), nullptr);
  std::string hexadecimal;
  for (unsigned int i = 0; i < size; ++i) {
    char digits[3];
    // Two digits even for small bytes, so 10 gives "0a"; the third char holds the terminating
    // zero.
    std::snprintf(digits, sizeof digits, "%02x", digest[i]);
    hexadecimal += digits;
  }
  return hexadecimal;
}

std::string hmacSha1(std::string_view key, std::string_view text) {
  std::string digest(EVP_MAX_MD_SIZE, '\0');
  unsigned int size = 0;
  HMAC(EVP_sha1(), key.data(), static_cast<int>(key.size()), reinterpret_cast<const unsigned char*>(text.data()),
       text.size(), reinterpret_cast<unsigned char*>(digest.data()), &size);
  // The buffer has room for the longest digest OpenSSL knows; `size` says how much of it was
  // written.
  digest.resize(size);
  return digest;
}

std::string base64Text(std::string_view text) {
  // Each started group of three bytes takes four characters: 4 bytes give 8, plus 1 for the zero
  // that pop_back() removes.
  std::string encoded((text.size() + 2) / 3 * 4 + 1, '\0');  // with the end that is written as well
  EVP_EncodeBlock(reinterpret_cast<unsigned char*>(encoded.data()), reinterpret_cast<const unsigned char*>(text.data()),
                  static_cast<int>(text.size()));
  encoded.pop_back();
  return encoded;
}

bool equalsInConstantTime(std::string_view first, std::string_view second) {
  // CRYPTO_memcmp() reads the same number of bytes from both, so the lengths must agree first.
  return first.size() == second.size() && CRYPTO_memcmp(first.data(), second.data(), first.size()) == 0;
}
