#!/usr/bin/env python3
"""Writes decimal_cases.txt: random sums with the results that whole-number arithmetic gives.

  decimal_cases.py [COUNT [SEED]] > decimal_cases.txt
"""
import random
import sys

LIMIT = 2**96
MAX_SCALE = 28
OVERFLOW = "overflow"


def text(digits, scale):
    number = str(abs(digits)).rjust(scale + 1, "0")
    point = len(number) - scale
    return ("-" if digits < 0 else "") + number[:point] + ("." + number[point:] if scale else "")


def rounded(numerator, denominator, away=False):
    """The nearest whole number of a fraction; halves go to the even one or away from zero."""
    negative = numerator < 0
    whole, rest = divmod(abs(numerator), denominator)
    if 2 * rest > denominator or (2 * rest == denominator and (away or whole % 2)):
        whole += 1
    return -whole if negative else whole


def fit(numerator, denominator, scale):
    """The fraction, divided by 10^scale, with the most digits that fit, but no more than `scale` of them."""
    for kept in range(min(scale, MAX_SCALE), -1, -1):
        digits = rounded(numerator, denominator * 10 ** (scale - kept))
        if abs(digits) < LIMIT:
            return digits, kept
    return None


def result(pair):
    return text(*pair) if pair else OVERFLOW


def without_zeros(digits, scale, least=0):
    while scale > least and digits % 10 == 0:
        digits, scale = digits // 10, scale - 1
    return digits, scale


def add(a, sa, b, sb):
    s = max(sa, sb)
    return fit(a * 10 ** (s - sa) + b * 10 ** (s - sb), 1, s)


def divide(a, sa, b, sb):
    least = max(sa - sb, 0)
    if b < 0:
        a, b = -a, -b
    found = fit(a * 10 ** (MAX_SCALE - sa + sb), b, MAX_SCALE)
    return found and without_zeros(*found, least)


def remainder(a, sa, b, sb):
    s = max(sa, sb)
    x, y = abs(a) * 10 ** (s - sa), abs(b) * 10 ** (s - sb)
    if x < y:
        return a, sa
    return (-1 if a < 0 else 1) * (x % y), s


def compare(a, sa, b, sb):
    s = max(sa, sb)
    x, y = a * 10 ** (s - sa), b * 10 ** (s - sb)
    return "<" if x < y else ">" if x > y else "="


def leading(value, count):
    """The leading digits of a binary number, as a decimal without zeros at the end."""
    numerator, denominator = value.as_integer_ratio()
    if numerator == 0:
        return 0, 0

    def digits_at(scale):
        return rounded(numerator * 10 ** max(scale, 0), denominator * 10 ** max(-scale, 0))

    scale = count + 330
    while abs(digits_at(scale)) >= 10**count:
        scale -= 1
    found = fit(digits_at(scale) * 10 ** max(-scale, 0), 1, max(scale, 0))
    return found and without_zeros(*found)


def number(random):
    kind = random.random()
    if kind < 0.15:
        digits = random.choice([0, 1, 5, 10, 25, 2**63 - 1, 2**63, 2**64 - 1, 2**64, LIMIT // 10, LIMIT // 2, LIMIT - 1])
    elif kind < 0.5:
        digits = random.randrange(100000)
    else:
        digits = random.getrandbits(random.randint(1, 96))
    scale = random.choice([0, 0, 1, 2, random.randint(0, MAX_SCALE)])
    return digits if random.random() < 0.7 else -digits, scale


def main(count, seed):
    draw = random.Random(seed)
    print("# Written by decimal_cases.py")
    for _ in range(count):
        a, sa = number(draw)
        b, sb = number(draw) if draw.random() < 0.9 else (a, sa)
        x, y = text(a, sa), text(b, sb)
        print("+", x, y, result(add(a, sa, b, sb)))
        print("-", x, y, result(add(a, sa, -b, sb)))
        print("*", x, y, result(fit(a * b, 1, sa + sb)))
        if b:
            print("/", x, y, result(divide(a, sa, b, sb)))
            print("%", x, y, result(remainder(a, sa, b, sb)))
        print("?", x, y, compare(a, sa, b, sb))
        keep = draw.randint(0, sa)
        print("even", x, keep, text(rounded(a, 10 ** (sa - keep)), keep))
        print("away", x, keep, text(rounded(a, 10 ** (sa - keep), away=True), keep))
        print("floor", x, 0, a // 10**sa)
        print("ceiling", x, 0, -(-a // 10**sa))
        print("double", x, 0, repr(a / 10**sa))
        binary = draw.choice([a / 10**sa, draw.randrange(10**6) / 2**draw.randint(0, 40), draw.random() * 10.0**draw.randint(-32, 30)])
        print("fromdouble", repr(binary), 0, result(leading(binary, 15)))


main(int(sys.argv[1]) if len(sys.argv) > 1 else 100, int(sys.argv[2]) if len(sys.argv) > 2 else 1)
