# For the scripts beside it: the floor plan of CMakeLists.txt.
use strict;
use warnings;

sub text_of { open my $file, '<', $_[0] or die "$_[0]: $!\n"; local $/; return <$file> }

my %uses;
(my $plan = text_of('CMakeLists.txt')) =~ s/#.*//g;
while ($plan =~ /^house_library\((\S+?)(?:\s+USES\s+([^)]*?))?(?:\s+LINKS\s[^)]*)?\)/mg) {
  $uses{$1} = [split ' ', $2 // ''];
}

sub library_of {
  my ($path) = @_;
  while ($path =~ s{/[^/]*$}{}) { return $path if $uses{$path} }
  return;
}

my %reached;
# The libraries that this one may use, and itself.
sub reached {
  my ($library) = @_;
  return $reached{$library} //= {$library => 1, map { %{reached($_)} } @{$uses{$library}}};
}

1;
