#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>

/// What the names in an expression stand for. `colour.light` is the light tone of the hue that `colour` holds.
struct Scope {
  using Names = std::map<std::string, std::string, std::less<>>;

  Names values;
  const Names* palette = nullptr;
};

/// Every value is a text; those that calculate read it as a number, and nothing or 0 is false.
///
///     numbers, 'texts' and names      + - * /      = != >      and or not      a ? b : c      ( )
///     pick(n, first, second, ...)     min(a, b)    max(a, b)   sin(degrees)    cos(degrees)   round(number)
///     curve('x y, x y, ...')          length('x y, x y, ...')
std::string evaluate(std::string_view expression, const Scope& scope);
bool isTrue(std::string_view value);
double toNumber(std::string_view value);
std::string toText(double number);

/// The text with every {expression} in it replaced by its value.
std::string fillIn(std::string_view text, const Scope& scope);
